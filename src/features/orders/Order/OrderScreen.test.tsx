/*
 * Plays a user who is faster than the data: who leaves, returns or presses a button while the
 * cloud or the device still owes an answer. Each test starts an app with its own records, has draw
 * put the real order screen between two empty ones, and calls open to select an assignment and
 * show it. What happened is then read from the current route and the store. Answers are held back
 * by hand, so that the order of events doesn't depend on the speed of the machine.
 */
import { NavigationContainer } from '@react-navigation/native';
import { Provider } from 'react-redux';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { ValidationProvider } from '~/components/checks/ValidationProvider';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import '~/features/times/routes';
import { setSelection } from '~/models/orders/selection';
import type { HostBridge } from '~/platform';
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
          <Stack.Navigator>
            <Stack.Screen name={ORDERS}>{() => null}</Stack.Screen>
            <Stack.Screen name={ORDER} component={OrderScreen} />
            <Stack.Screen name={ORDERS_DETAILS_STACK}>{() => null}</Stack.Screen>
          </Stack.Navigator>
        </NavigationContainer>
      </ValidationProvider>
    </Provider>,
  );
  // The first screen of the stack is the list. Until it is up, the navigation can't take the calls
  // that open makes.
  await expect.poll(getRoute).toBe(ORDERS);
}

function open(assignmentId: string) {
  // The selection comes first, since the order screen goes back when it has the focus and nothing
  // is selected.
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
    // The two parts of the split order become lamp-0 and lamp-1 in the same group, and only the
    // first belongs to a user. The pool order has the single assignment lamp-0 without a user.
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
    // Each of these promises stays open until the test calls its resolve function from the list.
    cloud.delay = () => new Promise<void>(resolve => held.push(resolve));

    await draw(app);
    const start = page.getByRole('button', { name: 'start work' });

    open('lamp-0');
    await start.click();
    // The start must be under way before the user leaves, or there would be no late answer to
    // test.
    await expect.element(start).toHaveAttribute('aria-busy', 'true');
    await page.getByRole('button', { name: 'Cancel' }).click();
    await expect.poll(getRoute).toBe(ORDERS);

    // The user opens the same order again before the first start is answered.
    open('lamp-0');
    // The start of the first visit must not keep the button busy on the second.
    await expect.element(start).not.toHaveAttribute('aria-busy', 'true');
    // The delay goes before the answers are released, so that later requests, such as those of the
    // second start, aren't held.
    cloud.delay = undefined;
    for (const answer of held) answer();
    // For the pool order this waits until the answer has reached the store. For the split order it
    // passes at once, so the pause after it is what gives that late answer time to do harm.
    await expect.poll(() => app.store.getState().orders.byId.lamp?.IsPoolOrder ?? false).toBe(false);
    await new Promise(resolve => setTimeout(resolve, 300));
    expect([getRoute(), app.store.getState().status['lamp-0']]).toEqual([ORDER, undefined]);

    await start.click();
    await expect.poll(getRoute).toBe(ORDERS_DETAILS_STACK);

    const getSelected = () => app.store.getState().workOrderSchedulingAssignment.selectedId;
    // Leaving the work keeps the order selected, leaving the preview clears the selection. Nothing
    // is polled here: both must have changed as soon as goBack returns.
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
  // Empties the confirmations in the store only, so the screen opens before it knows of the
  // earlier one.
  app.store.dispatch.timeConfirmations.setTimeConfirmations({});
  await draw(app);
  // A set keeps each label once, in the order of appearance. A "start work" that flashed up for a
  // moment would still be in it at the end.
  const offered = new Set<string>();
  const observer = new MutationObserver(() => {
    const button = page.getByRole('button', { name: /^(Loading|start work|Continue)$/ }).query();
    if (button) offered.add(button.ariaLabel || button.textContent);
  });
  // Watching starts before the order is opened. Text changes are included because a label can
  // change without a new element.
  observer.observe(document.body, { subtree: true, childList: true, characterData: true });
  onTestFinished(() => observer.disconnect());

  open('pump-ada');
  await expect.element(page.getByRole('button', { name: 'Continue' })).toBeVisible();
  expect([...offered]).toEqual(['Loading', 'Continue']);
});

/**
 * These change the selection without navigating, unlike open.
 */
const toLamp = () => setSelection('lamp-ada');
const toPump = () => setSelection('pump-ada');

// Each row holds the end of the test's name, whether the press counts, and what the user does
// while it waits.
test.each<[string, boolean, (() => unknown)[]]>([
  ['stays there', true, []],
  ['selects another order', false, [toLamp]],
  ['selects another order and this one again', false, [toLamp, toPump]],
  ['cancels and opens it again', false, [() => setSelection(), () => open('pump-ada')]],
  ['opens another screen', false, [() => navigationRef.navigate(ORDERS_DETAILS_STACK as never)]],
])(
  'a press on "Continue" before the order is loaded counts as soon as it is, if the user %s: %s',
  async (_, counts, steps) => {
    // Both orders are paused, so the button says "Continue" even before anything is loaded.
    const paused = (id: string) => ({
      StatusId: id,
      ObjectId: id,
      WorkOrderSchedulingAssignmentId: id,
      MobileStatus: 'PAUSED' as const,
    });
    const app = await startWithOrder({
      WorkOrder: [{ OrderId: 'lamp', OrderTypeId: 'REPAIR', OrganizationId: 'north' }],
      WorkOrderSchedulingAssignment: [
        { WorkOrderSchedulingAssignmentId: 'lamp-ada', OrderId: 'lamp', UserId: 'ada@example.com' },
      ],
      Status: [paused('pump-ada'), paused('lamp-ada')],
    });
    onTestFinished(() => app.stop());
    await draw(app);
    const getStatus = (id: string) => app.store.getState().status[id]?.MobileStatus;
    const button = page.getByRole('button', { name: 'Continue' });
    // The other order is loaded already.
    open('lamp-ada');
    await expect.element(button).toBeVisible();
    // Lets the loads of the first order finish, so that only those of the second are held.
    await new Promise(resolve => setTimeout(resolve, 300));

    const release = holdReads();
    toPump();
    // The other order's button has the same label. Pressing before the selection has changed could
    // start the wrong work.
    await expect.poll(() => app.store.getState().orders.selectedId).toBe('pump');
    await button.click();
    await expect.element(button).toHaveAttribute('aria-busy', 'true');
    for (const step of steps) {
      step();
      // Gives React time to notice each step. Selecting another order and this one again in one go
      // could look like no change at all.
      await new Promise(resolve => setTimeout(resolve, 50));
    }
    expect(getStatus('pump-ada')).toBe('PAUSED');
    release();
    // A start can be polled for. That none happens can only be seen by waiting a while.
    if (counts) await expect.poll(getRoute).toBe(ORDERS_DETAILS_STACK);
    else await new Promise(resolve => setTimeout(resolve, 300));
    expect([getStatus('pump-ada'), getStatus('lamp-ada')]).toEqual([
      counts ? 'IN_PROGRESS' : 'PAUSED',
      'PAUSED',
    ]);
  },
);

/** The device answers no question about records until the answered function is called. */
function holdReads() {
  const bridge = globalThis.hostBridge as HostBridge;
  const { call } = bridge;
  const held: (() => void)[] = [];
  // Only the queries for records are held. Other calls go through, so the rest of the app keeps
  // running.
  bridge.call = (...question) => {
    if (question[0].method === 'queryBusinessObjects') held.push(() => call(...question));
    else call(...question);
  };
  return () => {
    // The bridge is restored before the held questions are asked in their old order, so questions
    // that follow from the answers aren't held again.
    bridge.call = call;
    for (const ask of held) ask();
  };
}
