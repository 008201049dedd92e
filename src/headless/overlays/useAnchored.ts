import { type RefObject, useEffect, useLayoutEffect, useState } from 'react';
import type { View, ViewStyle } from 'react-native';
import { reveal } from '~/device/keyboard';
import { useSizeChanges } from '~/device/window';
import { useIsScreenShown, usePortalLayer } from './Portal';

export interface Frame {
  x: number;
  y: number;
  width: number;
  height: number;
}

const nowhere: Frame = { x: 0, y: 0, width: 0, height: 0 };

const measure = (element: View | null) =>
  new Promise<Frame>(resolve => {
    if (!element) return resolve(nowhere);
    element.measureInWindow((x, y, width, height) => resolve({ x, y, width, height }));
  });

interface Anchored {
  anchorRef: RefObject<View | null>;
  contentRef: RefObject<View | null>;
  /** Counts the calls to show the content; 0 while it is hidden. */
  shown: number;
  /** Computes the position of the content in the layer. The content's height is 0 until it has been measured. */
  place: (anchor: Frame, layer: Frame, contentHeight: number) => ViewStyle;
}

/**
 * Places content beside an element, its anchor. The content is first drawn invisibly to be measured, and then moved to
 * where it fits. This happens again at every call to show it, and when the window's size changes.
 */
export function useAnchored({ anchorRef, contentRef, shown, place }: Anchored) {
  const layerElement = usePortalLayer();
  const sizeChanges = useSizeChanges(shown ? layerElement : null);
  const isScreenShown = useIsScreenShown(shown > 0);
  const [frames, setFrames] = useState<{ anchor: Frame; layer: Frame; content?: Frame }>();

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new size moves the anchor
  useEffect(() => {
    setFrames(undefined);
    if (!shown || !isScreenShown) return;
    // After the phone was turned, the anchor may lie below the edge of the screen.
    if (frames) reveal(anchorRef.current);
    let isWanted = true;
    Promise.all([measure(anchorRef.current), measure(layerElement)]).then(([anchor, layer]) => {
      if (isWanted) setFrames({ anchor: { ...anchor, x: anchor.x - layer.x, y: anchor.y - layer.y }, layer });
    });
    return () => {
      isWanted = false;
    };
  }, [shown, sizeChanges, isScreenShown, layerElement, anchorRef]);

  useLayoutEffect(() => {
    if (!frames || frames.content) return;
    let isWanted = true;
    measure(contentRef.current).then(content => {
      if (isWanted) setFrames({ ...frames, content });
    });
    return () => {
      isWanted = false;
    };
  }, [frames, contentRef]);

  const style: ViewStyle = frames ? place(frames.anchor, frames.layer, frames.content?.height ?? 0) : {};
  return { anchor: frames?.anchor, style: { ...style, opacity: frames?.content ? 1 : 0 } };
}
