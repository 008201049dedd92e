/*
 * Measures how many components of an open order are drawn again when a single thing changes. A
 * counter watches the drawing, and the test compares its total before and after each step. The
 * order has 300 tasks and a card with 1000 links, so that drawing a whole list again breaks the
 * limit. The steps build on each other and must keep their order.
 */
import { NavigationContainer } from '@react-navigation/native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { Provider } from 'react-redux';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Card, Text } from '~/components';
import { ValidationProvider } from '~/components/checks/ValidationProvider';
import { detailsCards } from '~/features/orders/rules/places';
import { navigationRef } from '~/routing/navigationRef';
import { useCurrentRoute } from '~/routing/useCurrentRoute';
import { ERoute } from '~/schema';
import { startWithOrder } from '~tests/order';
import { show } from '~tests/show';
import { createStackNavigator } from './createStackNavigator';
import { OrderDetailsStack } from './OrderDetailsStack';

// Vitest lifts this above the imports, so the counter is in place before they load.
await vi.hoisted(async () => (await import('~tests/countDrawn')).countDrawn());

const Stack = createStackNavigator();

/** More components than all parts of the screen have that change together with a route or a status. */
const MANY = 1000;
/**
 * Each link is at least one component, so drawing the card again reaches the limit by itself.
 */
const links = Array.from({ length: MANY }, (_, place) => `Link ${place}`);
/** Their rows have even more components. */
const taskIds = Array.from({ length: 300 }, (_, place) => `task-${place}`);

function LinksCard() {
  // No step goes to LINKS, so this value stays the same and gives the card no reason to be drawn
  // again.
  const isOpen = useCurrentRoute(ERoute.LINKS);
  return (
    <Card title="Links" focused={isOpen} dir="column">
      {links.map(link => (
        <Text key={link}>{link}</Text>
      ))}
    </Card>
  );
}

async function openLongOrder() {
  const north = { OrganizationId: 'north' };
  const app = await startWithOrder({
    WorkOrderSettings: [
      {
        WorkOrderSettingsId: 'repairs',
        Organizations: ['north'],
        RelevantOrderTypes: ['REPAIR'],
        WorkOrderTask: { IsVisible: true },
      },
    ],
    WorkOrderTask: taskIds.map(TaskId => ({
      TaskId,
      OrderId: 'pump',
      Title: `Check ${TaskId}`,
      Description: 'Look at it.',
    })),
    WorkOrderSchedulingAssignment: [
      {
        ...north,
        WorkOrderSchedulingAssignmentId: 'pump-ada',
        OrderId: 'pump',
        UserId: 'ada@example.com',
        TaskIds: taskIds,
      },
    ],
    Status: [
      {
        StatusId: 'pump-ada',
        ObjectId: 'pump-ada',
        WorkOrderSchedulingAssignmentId: 'pump-ada',
        MobileStatus: 'PAUSED',
      },
    ],
  });
  // Registered right after the start, so that the app also stops if a later line fails.
  onTestFinished(() => app.stop());
  await app.store.dispatch.orders.loadOpen();
  detailsCards.register({ LinksCard: { isShown: () => true, Card: LinksCard } });
  show(
    <Provider store={app.store}>
      <ValidationProvider>
        <NavigationContainer ref={navigationRef} documentTitle={{ enabled: false }}>
          <SafeAreaProvider>
            <Stack.Navigator>
              <Stack.Screen name={ERoute.ORDERS_DETAILS_STACK} component={OrderDetailsStack} />
            </Stack.Navigator>
          </SafeAreaProvider>
        </NavigationContainer>
      </ValidationProvider>
    </Provider>,
  );
  // The match is exact because "Check task-7" is also the beginning of "Check task-70".
  await expect.element(page.getByText('Check task-7', { exact: true })).toBeVisible();
  return app;
}

/** How many components have been drawn again since the last call, as soon as nothing more is drawn. */
async function countDrawnAgain() {
  // Components that appear for the first time are subtracted, so opening a task isn't charged for
  // its new screen.
  const count = () => counts.drawn - counts.added;
  const former = counted;
  // Ends when two readings 300 ms apart agree. If `counted` was 40 and the readings are 52 and 52,
  // the result is 12. If nothing was drawn, it is 0 without a wait.
  while (counted !== count()) {
    counted = count();
    await new Promise(resolve => setTimeout(resolve, 300));
  }
  return counted - former;
}
/**
 * The last settled total, kept between calls so that each one reports only its own share.
 */
let counted = 0;

test('an open order only draws again what has changed, however many tasks it has', async () => {
  const { store } = await openLongOrder();
  // Takes the first drawing out of the count, so that it doesn't burden the first step.
  await countDrawnAgain();
  const press = (text: string) => page.getByText(text, { exact: true }).click();
  const task = { ...store.getState().tasks.byId['task-7'], Title: 'Replace the valve' };
  const steps: [name: string, act: () => unknown, shown: string][] = [
    ['a task is opened', () => press('Check task-7'), 'Look at it.'],
    ['it changes', () => store.dispatch.tasks.addTasks({ 'task-7': task }), task.Title],
    ['it is closed', () => navigationRef.goBack(), 'Check task-6'],
    ['the work goes on', () => press('Continue'), 'pause'],
  ];
  for (const [name, act, shown] of steps) {
    await act();
    await expect.element(page.getByText(shown, { exact: true }).last()).toBeVisible();
    expect(await countDrawnAgain(), name).toBeLessThan(MANY);
  }
  // A low count could also mean that the change was missed. The new title in the list rules that
  // out.
  await expect.element(page.getByText(task.Title)).toBeVisible();
});
