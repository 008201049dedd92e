import '~/dev/gallery/launch';
import { NavigationContainer } from '@react-navigation/native';
import { createStackNavigator } from '@react-navigation/stack';
import { expect, test } from 'vitest';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute } from '~/schema';
import { show } from '~tests/show';
import { usePassGates } from './usePassGates';

const { ORDER, TIME_CONFIRMATION_LIST: TIMES, SIGNATURE } = ERoute;
const Stack = createStackNavigator();
const gates = [{ name: TIMES, params: { isLocked: false } }, { name: SIGNATURE }];

let pass: ReturnType<typeof usePassGates>;
function Order() {
  pass = usePassGates();
  return null;
}
const Gate = () => null;

const open = () => navigationRef.getRootState()?.routes.map(({ name }) => name);
const acts = {
  /** Presses the button that ends the screen's work, twice as hasty people do. */
  done: () => {
    const params = navigationRef.getCurrentRoute()?.params as { callback: () => void } | undefined;
    params?.callback();
    params?.callback();
  },
  back: () => navigationRef.goBack(),
  /** Opens a card of the order beside the gates. */
  jump: () => navigationRef.reset({ routes: [{ name: ORDER }, { name: ERoute.TASK }] }),
};

test.each<[(keyof typeof acts)[], string[], boolean]>([
  [['done', 'done'], [ORDER], true],
  [['done', 'back', 'done', 'done'], [ORDER], true],
  [['back'], [ORDER], false],
  [['done', 'back', 'back'], [ORDER], false],
  [['done', 'jump'], [ORDER, ERoute.TASK], false],
])('%j leads to %j, passed: %s', async (given, expected, isPassed) => {
  show(
    <NavigationContainer ref={navigationRef}>
      <Stack.Navigator>
        <Stack.Screen name={ORDER} component={Order} />
        {[TIMES, SIGNATURE, ERoute.TASK].map(name => (
          <Stack.Screen key={name} name={name} component={Gate} />
        ))}
      </Stack.Navigator>
    </NavigationContainer>,
  );
  await expect.poll(open).toEqual([ORDER]);
  const answer = pass(gates);
  expect(open()).toEqual([ORDER, TIMES]);
  for (const act of given) {
    const before = open();
    acts[act]();
    await expect.poll(open).not.toEqual(before);
  }
  expect(await answer).toBe(isPassed);
  expect(open()).toEqual(expected);
});
