/*
 * Checks when the map may move by itself. It opens empty, is left alone or moved by the user, and
 * then gets orders one after another. Since the pins are only reachable as page elements, the
 * distance between two of them tells whether the map has zoomed in on the orders.
 */
import { NavigationContainer } from '@react-navigation/native';
import { Provider } from 'react-redux';
import { expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import { startApp } from '~tests/app';
import { show } from '~tests/show';
import { MapScreen } from './MapScreen';

const Stack = createStackNavigator();

const pins = () => [...document.querySelectorAll('.map-pin')].map(pin => pin.getBoundingClientRect().x);
/** How far apart the first two orders are on the screen. On a map of the world they share a spot. */
const getDistance = () => {
  // Pins come in page order, and a missing one counts as 0. Only the horizontal distance is
  // measured.
  const [pump = 0, lamp = 0] = pins();
  return Math.round(Math.abs(pump - lamp));
};

const aMoment = () => new Promise(resolve => setTimeout(resolve, 500));

test.each<[string, (map: HTMLElement) => unknown, isMoved: boolean]>([
  ['moves to them', () => undefined, true],
  [
    'stays where the user has zoomed it',
    map => map.querySelector<HTMLElement>('.leaflet-control-zoom-in')?.click(),
    false,
  ],
  [
    'stays where the user has moved it with the keyboard',
    map => {
      // The map must have the focus for the arrow key to reach it.
      map.focus();
      return userEvent.keyboard('{ArrowRight}');
    },
    false,
  ],
])('a map that opens before the first orders are loaded %s', async (_, act, isMoved) => {
  const app = await startApp();
  onTestFinished(() => app.stop());
  show(
    <Provider store={app.store}>
      <NavigationContainer documentTitle={{ enabled: false }}>
        <Stack.Navigator>
          <Stack.Screen name="Map" component={MapScreen} />
        </Stack.Navigator>
      </NavigationContainer>
    </Provider>,
  );
  const { orders, workOrderSchedulingAssignment, status } = app.store.dispatch;
  const add = (id: string, Latitude?: number, Longitude?: number) => {
    workOrderSchedulingAssignment.addAssignments({
      [id]: { WorkOrderSchedulingAssignmentId: id, OrderId: id },
    });
    orders.addOrders({ [id]: { OrderId: id, Title: id, Latitude, Longitude } });
  };
  await expect.element(page.getByRole('button', { name: 'Zoom in' })).toBeVisible();
  await act(document.querySelector('.leaflet-container') as HTMLElement);
  // Until a zoom has ended, nothing else can move the map.
  await aMoment();

  // The statuses, which tell what is finished, come after the orders.
  orders.beginLoad();
  // This order has no position and gets no pin, so four orders make three pins. The finished one
  // then loses its pin, which leaves two.
  add('nowhere');
  add('pump', 54.3, 10.1);
  add('lamp', 54.4, 10.3);
  add('finished', 48.1, 11.6);
  await expect.poll(pins).toHaveLength(3);
  status.addStatus({ finished: { StatusId: 'finished', MobileStatus: 'FINISHED' } });
  await expect.poll(pins).toHaveLength(2);
  orders.endLoad();
  if (isMoved) await expect.poll(getDistance).toBeGreaterThan(100);

  // A map that made room for this distant order would draw pump and lamp together again. The
  // distance must therefore stay above 100 if the map had moved to them, and at 100 or less if the
  // user had stopped it.
  add('far away', -33.9, 151.2);
  await expect.poll(pins).toHaveLength(3);
  // The map would move a moment after its pins.
  await aMoment();
  expect(getDistance() > 100).toBe(isMoved);
});
