import * as leaflet from 'leaflet';
import 'leaflet/dist/leaflet.css';
import './map.css';
import { getMapTiles } from '../launch';
import type { Position } from '../position';
import type { Pin, View } from './MapView';

/** The area around a pin that takes presses, and the size of the pin itself. */
const REACH = 44;
const SIZE = 26;

const toPoint = ({ latitude, longitude }: Position) => leaflet.latLng(latitude, longitude);

export type ShownMap = ReturnType<typeof showMap>;

interface Handlers {
  /** Called with the id of a pressed pin, or without one for the ground. */
  press: (pin?: string) => void;
  /** Called when the user moves or zooms the map, also with the keyboard. */
  move: () => void;
}

/** Fills the element with a map. */
export function showMap(element: HTMLElement, view: View, { press, move }: Handlers) {
  const map = leaflet.map(element, { maxZoom: 17, minZoom: 2, attributionControl: false });
  map.on('click', () => press());
  let isLooking = false;
  map.on('movestart', () => {
    if (!isLooking) move();
  });
  let isZooming = false;
  map.on('zoomstart', () => {
    isZooming = true;
  });
  map.on('zoomend', () => {
    isZooming = false;
  });
  leaflet.control.scale().addTo(map);
  addTiles(map);

  const pins = new Map<string, leaflet.Marker>();
  let selected: leaflet.Marker | undefined;
  const own = leaflet.circleMarker([0, 0], { radius: 7, className: 'map-position', interactive: false });

  /** Moves existing pins, so that a pressed pin keeps the focus. */
  function place(pin: Pin) {
    const marker = pins.get(pin.id) ?? createMarker(pin.id);
    marker.setLatLng(toPoint(pin)).addTo(map);
    const button = marker.getElement()?.querySelector('button');
    if (!button) return;
    button.style.color = pin.color;
    button.ariaLabel = pin.label;
    button.ariaPressed = String(pin.isSelected ?? false);
    marker.setZIndexOffset(pin.isSelected ? 1000 : 0);
    if (pin.isSelected) selected = marker;
    else if (selected === marker) selected = undefined;
  }

  function createMarker(id: string) {
    const icon = leaflet.divIcon({
      html: createPin(),
      className: '',
      iconSize: [REACH, REACH],
      // The tip of the pin.
      iconAnchor: [REACH / 2, (REACH + SIZE) / 2],
    });
    // The pin is a button of its own, which the keyboard reaches, too.
    const marker = leaflet.marker([0, 0], { icon, keyboard: false });
    marker.on('click', () => press(id));
    pins.set(id, marker);
    return marker;
  }

  function look({ center, span, zoom }: View) {
    const middle = toPoint(center);
    isLooking = true;
    // An animation would begin later, and then look like a zoom by the user.
    const options = { animate: false };
    if (zoom !== undefined) map.setView(middle, zoom, options);
    else map.fitBounds(toBounds(middle, span), options);
    isLooking = false;
  }

  /** What appears below the map must not push the pressed pin out of it. */
  function keepInSight() {
    // The end of a zoom would move the map again.
    if (isZooming) map.once('zoomend', keepInSight);
    else if (selected && map.hasLayer(selected)) {
      isLooking = true;
      map.panInside(selected.getLatLng(), { padding: [REACH, REACH], animate: false });
      isLooking = false;
    }
  }

  look(view);
  const watch = new ResizeObserver(() => {
    map.invalidateSize();
    keepInSight();
  });
  watch.observe(element);

  return {
    look,
    setPins(given: Pin[]) {
      const ids = new Set(given.map(({ id }) => id));
      for (const [id, marker] of pins) {
        if (ids.has(id)) continue;
        marker.remove();
        pins.delete(id);
      }
      const last = selected;
      given.forEach(place);
      // On a busy phone the map may have got smaller before it hears of the press.
      if (selected !== last) keepInSight();
    },
    setPosition(position: Position | undefined) {
      if (position) own.setLatLng(toPoint(position)).addTo(map);
      else own.remove();
    },
    close() {
      watch.disconnect();
      // The library fails if its map disappears during a zoom.
      if (isZooming) map.on('zoomend', () => map.remove());
      else map.remove();
    },
  };
}

const toBounds = ({ lat, lng }: leaflet.LatLng, span = 0) =>
  leaflet.latLngBounds([lat - span / 2, lng - span / 2], [lat + span / 2, lng + span / 2]);

/** The ground of the map. Without a network, or without an address for it, the ground is plain. */
function addTiles(map: leaflet.Map) {
  const tiles = getMapTiles();
  if (!tiles) return;
  leaflet.tileLayer(tiles.address).addTo(map);
  const credit = new leaflet.Control({ position: 'bottomright' });
  credit.onAdd = () => {
    const link = document.createElement('a');
    link.className = 'map-credit';
    link.textContent = tiles.credit;
    link.href = tiles.creditLink;
    link.target = '_blank';
    link.rel = 'noopener';
    return link;
  };
  credit.addTo(map);
}

const SVG = 'http://www.w3.org/2000/svg';

function createPin() {
  const button = document.createElement('button');
  button.type = 'button';
  button.className = 'map-pin';
  const picture = document.createElementNS(SVG, 'svg');
  picture.setAttribute('viewBox', '0 0 24 24');
  picture.setAttribute('width', String(SIZE));
  picture.setAttribute('height', String(SIZE));
  const shape = document.createElementNS(SVG, 'path');
  shape.setAttribute(
    'd',
    'M12 24S4 14.5 4 8.5a8 8 0 1 1 16 0C20 14.5 12 24 12 24Zm0-12.5a3 3 0 1 0 0-6 3 3 0 0 0 0 6Z',
  );
  picture.append(shape);
  button.append(picture);
  return button;
}
