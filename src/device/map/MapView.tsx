import { useEffect, useRef, useState } from 'react';
import { LogManager } from '~/platform';
import type { Position } from '../position';
import type { ShownMap } from './showMap';

/** Loads the library. */
const loadMap = () => import('./showMap');

export interface Pin extends Position {
  id: string;
  /** The name for screen readers. */
  label: string;
  color: string;
  isSelected?: boolean;
}

/** The middle of the map, with the degrees that it shows around it or with a zoom from 2 to 17. */
export type View = { center: Position } & (
  | { span: number; zoom?: undefined }
  | { zoom: number; span?: undefined }
);

interface MapViewProps {
  /** What the map shows first. A later change moves the map there. */
  view: View;
  pins: Pin[];
  /** Where the device is. */
  position?: Position;
  /** Called with the id of the pressed pin, or with nothing if the user has pressed beside all pins. */
  onPress: (pin: string | undefined) => void;
  /** Called when the user moves the map. */
  onMove?: () => void;
}

/**
 * A map with pins. The map library is loaded with the first map. The ground comes from the address in the launch
 * properties; without a network the pins stand on plain ground.
 */
export function MapView({ view, pins, position, onPress, onMove }: MapViewProps) {
  const container = useRef<HTMLDivElement>(null);
  const [map, setMap] = useState<ShownMap>();
  const latest = useRef({ view, onPress, onMove });
  latest.current = { view, onPress, onMove };

  useEffect(() => {
    let isClosed = false;
    let opened: ShownMap | undefined;
    loadMap().then(
      ({ showMap }) => {
        if (isClosed || !container.current) return;
        opened = showMap(container.current, latest.current.view, {
          press: pin => latest.current.onPress(pin),
          move: () => latest.current.onMove?.(),
        });
        setMap(opened);
      },
      failure => LogManager.error(`The map can't be loaded: ${failure}`),
    );
    return () => {
      isClosed = true;
      opened?.close();
    };
  }, []);

  const { latitude, longitude } = view.center;
  // biome-ignore lint/correctness/useExhaustiveDependencies: only another view moves the map, not a new object
  useEffect(() => map?.look(view), [map, latitude, longitude, view.span, view.zoom]);
  useEffect(() => map?.setPins(pins), [map, pins]);
  useEffect(() => map?.setPosition(position), [map, position]);

  return <div ref={container} style={{ position: 'absolute', inset: 0 }} />;
}
