import { NavigationContainer } from '@react-navigation/native';
import { createStackNavigator } from '@react-navigation/stack';
import { Provider } from 'react-redux';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { ValidationProvider } from '~/components/checks/ValidationProvider';
import '~/features/times/routes';
import { setSelection } from '~/models/orders/selection';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute } from '~/schema';
import { startWithOrder } from '~tests/order';
import { show } from '~tests/show';
import { OrderScreen } from './OrderScreen';

const { ORDERS, ORDER, ORDERS_DETAILS_STACK } = ERoute;
const Stack = createStackNavigator();
const getRoute = () => navigationRef.getCurrentRoute()?.name;

async function draw({ store }: Awaited<ReturnType<typeof startWithOrder>>) {
  show(
    <Provider store={store}>
      <ValidationProvider>
        <NavigationContainer ref={navigationRef} documentTitle={{ enabled: false }}>
          <Stack.Navigator screenOptions={{ headerShown: false, cardStyle: { flex: 1 } }}>
            <Stack.Screen name={ORDERS}>{() => null}</Stack.Screen>
            <Stack.Screen name={ORDER} component={OrderScreen} />
            <Stack.Screen name={ORDERS_DETAILS_STACK}>{() => null}</Stack.Screen>
          </Stack.Navigator>
        </NavigationContainer>
      </ValidationProvider>
    </Provider>,
  );
  await expect.poll(getRoute).toBe(ORDERS);
}

function open(assignmentId: string) {
  setSelection(assignmentId);
  navigationRef.navigate(ORDER as never);
}

test.each([
  ['a pool order', { IsPoolOrder: true }, [{}]],
  ['an assignment of a split order', {}, [{ UserId: 'ada@example.com', IsSplit: true }, { IsSplit: true }]],
])(
  'the user can leave %s while the cloud is asked, and its late answer opens nothing',
  async (_, order, parts) => {
    const north = { OrganizationId: 'north' };
    const app = await startWithOrder({
      WorkOrder: [{ OrderId: 'lamp', OrderTypeId: 'REPAIR', ...north, ...order }],
      WorkOrderSchedulingAssignment: parts.map((part, index) => ({
        WorkOrderSchedulingAssignmentId: `lamp-${index}`,
        GroupId: 'lamp-0',
        OrderId: 'lamp',
        ...north,
        ...part,
      })),
    });
    onTestFinished(() => app.stop());
    const { cloud } = app.device;
    const held: (() => void)[] = [];
    cloud.delay = () => new Promise<void>(resolve => held.push(resolve));

    await draw(app);
    const start = page.getByRole('button', { name: 'start work' });

    open('lamp-0');
    await start.click();
    await expect.element(start).toHaveAttribute('aria-busy', 'true');
    await page.getByRole('button', { name: 'Cancel' }).click();
    await expect.poll(getRoute).toBe(ORDERS);

    // The user opens the same order again before the first start is answered.
    open('lamp-0');
    await expect.element(start).not.toHaveAttribute('aria-busy', 'true');
    cloud.delay = undefined;
    for (const answer of held) answer();
    await expect.poll(() => app.store.getState().orders.byId.lamp?.IsPoolOrder ?? false).toBe(false);
    await new Promise(resolve => setTimeout(resolve, 300));
    expect([getRoute(), app.store.getState().status['lamp-0']]).toEqual([ORDER, undefined]);

    await start.click();
    await expect.poll(getRoute).toBe(ORDERS_DETAILS_STACK);

    const getSelected = () => app.store.getState().workOrderSchedulingAssignment.selectedId;
    navigationRef.goBack();
    expect([getRoute(), getSelected()]).toEqual([ORDER, 'lamp-0']);
    navigationRef.goBack();
    expect([getRoute(), getSelected()]).toEqual([ORDERS, '']);
  },
);

test('an open order on which the user has worked never offers to start its work', async () => {
  const app = await startWithOrder({
    TimeConfirmation: [
      {
        TimeConfirmationId: 'earlier',
        WorkOrderSchedulingAssignmentId: 'pump-ada',
        UserId: 'ada@example.com',
      },
    ],
  });
  onTestFinished(() => app.stop());
  app.store.dispatch.timeConfirmations.setTimeConfirmations({});
  await draw(app);
  const offered = new Set<string>();
  const observer = new MutationObserver(() => {
    const button = page.getByRole('button', { name: /^(Loading|start work|Continue)$/ }).query();
    if (button) offered.add(button.ariaLabel || button.textContent);
  });
  observer.observe(document.body, { subtree: true, childList: true, characterData: true });
  onTestFinished(() => observer.disconnect());

  open('pump-ada');
  await expect.element(page.getByRole('button', { name: 'Continue' })).toBeVisible();
  expect([...offered]).toEqual(['Loading', 'Continue']);
});
