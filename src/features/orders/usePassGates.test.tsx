import '~/dev/gallery/launch';
import { CommonActions, NavigationContainer } from '@react-navigation/native';
import { expect, test, vi } from 'vitest';
import { registerDialogs } from '~/core/dialogs';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute } from '~/schema';
import { show } from '~tests/show';
import type { Gate } from './rules/places';
import { usePassGates } from './usePassGates';

const { ORDER, TIME_CONFIRMATION_LIST: TIMES, SIGNATURE } = ERoute;
const Stack = createStackNavigator();
const gates: Gate[] = [
  { name: TIMES, params: { isLocked: false } },
  { name: SIGNATURE, params: { reportType: 'DAILY' } },
];

let isFailing = false;
/** What the gates were told after their buttons were pressed. */
let outcomes: boolean[];
let pass: ReturnType<typeof usePassGates>;
function Order() {
  pass = usePassGates();
  return null;
}
const GateScreen = () => null;

/** The order's stack is nested in the app's stack, as in the real app. */
const OrderStack = () => (
  <Stack.Navigator>
    <Stack.Screen name={ORDER} component={Order} />
    {[TIMES, SIGNATURE, ERoute.TASK].map(name => (
      <Stack.Screen key={name} name={name} component={GateScreen} />
    ))}
  </Stack.Navigator>
);

/** The action behind the gates. */
async function finish() {
  if (!isFailing) return true;
  isFailing = false;
  throw new Error('Not stored.');
}

const open = () => navigationRef.getRootState()?.routes[0]?.state?.routes.map(({ name }) => name);
const getKey = () => navigationRef.getCurrentRoute()?.key;

/** Opens another screen of the order in place of the gates. */
function jumpTo(name: ERoute) {
  const { key: target, routes = [] } = navigationRef.getRootState()?.routes[0]?.state ?? {};
  const order = { name: ORDER, key: routes[0]?.key };
  navigationRef.dispatch({ ...CommonActions.reset({ index: 1, routes: [order, { name }] }), target });
}

const acts = {
  /** Presses the button that completes the screen, twice like a hasty user. */
  done: () => {
    const params = navigationRef.getCurrentRoute()?.params as
      | { callback: () => Promise<boolean> }
      | undefined;
    params?.callback();
    params?.callback().then(isPassed => outcomes.push(isPassed));
  },
  /** The same, but the status can't be stored. */
  fail: () => {
    isFailing = true;
    acts.done();
  },
  back: () => navigationRef.goBack(),
  jump: () => jumpTo(ERoute.TASK),
  /** Opens the order's own list of times, which is the same screen as the first gate. */
  times: () => jumpTo(TIMES),
  /** Closes the order with everything in it. */
  close: () => navigationRef.reset({ routes: [{ name: ERoute.HOME_STACK }] }),
};

async function openOrder() {
  outcomes = [];
  show(
    <NavigationContainer ref={navigationRef}>
      <Stack.Navigator>
        <Stack.Screen name={ERoute.HOME_STACK} component={OrderStack} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  await expect.poll(open).toEqual([ORDER]);
}

test.each<[(keyof typeof acts)[], string[], boolean, boolean[]]>([
  [['done', 'done'], [ORDER], true, [true, true]],
  [['done', 'back', 'done', 'done'], [ORDER], true, [false, true, true]],
  [['back'], [ORDER], false, []],
  [['done', 'back', 'back'], [ORDER], false, [false]],
  [['done', 'jump'], [ORDER, ERoute.TASK], false, [false]],
  [['times'], [ORDER, TIMES], false, []],
  [['done', 'times'], [ORDER, TIMES], false, [false]],
  [['done', 'close'], [ORDER], false, [false]],
  [['done', 'fail', 'done'], [ORDER], true, [false, true, true]],
  [['done', 'fail', 'back', 'back'], [ORDER], false, [false, false]],
])('%j leads to %j, passed: %s, and the gates hear %j', async (given, expected, isPassed, heard) => {
  await openOrder();
  const answer = pass(gates, finish);
  expect(open()).toEqual([ORDER, TIMES]);
  for (const act of given) {
    const before = getKey();
    acts[act]();
    if (act !== 'fail') await expect.poll(getKey).not.toBe(before);
    else await expect.poll(() => isFailing).toBe(false);
  }
  expect(await answer).toBe(isPassed);
  expect(open()).toEqual(expected);
  expect(outcomes).toEqual(heard);
});

test('a gate without a screen cancels the change, and the user is told', async () => {
  const showToast = vi.fn();
  registerDialogs({ showToast });
  await openOrder();
  expect(await pass([{ name: ERoute.WORK_ORDER_PERMITS }], finish)).toBe(false);
  expect(showToast).toHaveBeenCalledWith('error', 'screens:Error.description');
});
