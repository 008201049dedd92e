/*
 * Runs `MapView` with the real map library and presses its pins, its ground and its zoom button.
 * Pins go in as props and become buttons in the page; presses and moves come back through the
 * handlers. The library is loaded on demand, so each test first polls until the pins are there.
 */
import { expect, it } from 'vitest';
import { show } from '~tests/show';
import { MapView, type Pin } from './MapView';

const pins: Pin[] = [
  { id: 'hall', latitude: 49.41, longitude: 8.69, label: '<b>Pump hall</b>', color: 'red' },
  { id: 'roof', latitude: 49.42, longitude: 8.71, label: 'Roof', color: 'red', isSelected: true },
];
const buttons = () => [...document.querySelectorAll<HTMLButtonElement>('.map-pin')];

it('tells which pin was pressed, or that none was, and keeps the focus on it', async () => {
  const { launch } = globalThis.hostBridge as { launch: object };
  const tile = 'data:image/gif;base64,R0lGODlhAQABAAAAACw=';
  // The tiles are read once, when the map opens, so they must be in the launch properties before
  // the first drawing. The object is shared, so the end of the test takes them out again.
  Object.assign(launch, {
    mapTiles: { address: tile, credit: '<i>© Us</i>', creditLink: 'https://us.example/' },
  });
  const pressed: (string | undefined)[] = [];
  // The span reaches from 49.39 to 49.44 and from 8.675 to 8.725 degrees, so both pins lie within
  // it.
  const view = { center: { latitude: 49.415, longitude: 8.7 }, span: 0.05 };
  const map = (pins: Pin[]) => <MapView view={{ ...view }} pins={pins} onPress={id => pressed.push(id)} />;
  const update = show(map(pins));
  await expect.poll(() => buttons().map(({ ariaLabel }) => ariaLabel)).toEqual(['<b>Pump hall</b>', 'Roof']);
  expect(document.querySelector('.map-credit')?.textContent).toBe('<i>© Us</i>');

  const [hall] = buttons();
  hall?.focus();
  hall?.click();
  document.querySelector<HTMLElement>('.leaflet-container')?.click();
  expect(pressed).toEqual(['hall', undefined]);

  // The hall keeps its id, so `place` changes its existing marker. A new button would lose the
  // focus.
  update(map(pins.slice(0, 1).map(pin => ({ ...pin, isSelected: true }))));
  await expect.poll(() => buttons().length).toBe(1);
  expect(document.activeElement).toBe(buttons()[0]);
  expect(buttons()[0]?.ariaPressed).toBe('true');
  Object.assign(launch, { mapTiles: undefined });
});

it('tells when the user zooms, and keeps the pressed pin in sight when it gets smaller', async () => {
  const roof = pins.slice(1);
  const low = { latitude: 49.43, longitude: 8.71 };
  let moves = 0;
  const map = (zoom: number, height: number, isSelected = false) => (
    <div style={{ position: 'relative', width: 300, height }}>
      <MapView
        view={{ center: low, zoom }}
        pins={roof.map(pin => ({ ...pin, isSelected }))}
        onPress={() => undefined}
        onMove={() => moves++}
      />
    </div>
  );
  const update = show(map(11, 600));
  await expect.poll(() => buttons().length).toBe(1);
  update(map(13, 600));
  // A movement that began late, after `isLooking` was reset, would be counted as the user's. This
  // leaves time for it to show up.
  await new Promise(resolve => setTimeout(resolve, 500));
  expect(moves).toBe(0);
  document.querySelector<HTMLElement>('.leaflet-control-zoom-in')?.click();
  await expect.poll(() => moves).toBe(1);

  // The zoom prop is still 13, so `look` doesn't run again and the map stays at the user's 14.
  // There the pin is about 180 px below the middle: at 330 in a map of 300, unless `keepInSight`
  // moves it.
  update(map(13, 300, true));
  const bottomOf = (selector: string) =>
    document.querySelector(selector)?.getBoundingClientRect().bottom ?? 0;
  await expect.poll(() => bottomOf('.leaflet-container')).toBe(300);
  await expect.poll(() => bottomOf('.map-pin')).toBeLessThan(300);
});
