import '~/dev/gallery/launch';
import { NavigationContainer } from '@react-navigation/native';
import { createStackNavigator } from '@react-navigation/stack';
import { useEffect } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ERoute } from '~/schema';
import { navigationRef } from './navigationRef';
import { type AppNavigation, useNavigation } from './useNavigation';

const Stack = createStackNavigator();
const names = ['List', ERoute.ORDER, 'Products', 'Form', 'Comments'];

/** The navigation of each screen that is open, by route. */
const navigations: Record<string, AppNavigation> = {};

function Screen({ route }: { route: { name: string } }) {
  const navigation = useNavigation();
  useEffect(() => {
    navigations[route.name] = navigation;
    return () => {
      delete navigations[route.name];
    };
  }, [navigation, route.name]);
  return null;
}

const from = (name: string) =>
  vi.waitFor(() => navigations[name] ?? Promise.reject(new Error(`${name} isn't open.`)));
const open = () => navigationRef.getRootState()?.routes.map(({ name }) => name) ?? [];

let unmount: () => void;

beforeEach(async () => {
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  unmount = () => root.unmount();
  root.render(
    <NavigationContainer ref={navigationRef}>
      <Stack.Navigator>
        {names.map(name => (
          <Stack.Screen key={name} name={name} component={Screen} />
        ))}
      </Stack.Navigator>
    </NavigationContainer>,
  );
  await expect.poll(() => navigationRef.isReady()).toBe(true);
  for (const name of names.slice(1, 4)) {
    navigationRef.dispatch({ type: 'NAVIGATE', payload: { name } });
    await from(name);
  }
  expect(open()).toEqual(['List', ERoute.ORDER, 'Products', 'Form']);
});
afterEach(() => unmount());

test('a jump leaves the first route, the order and the target', async () => {
  (await from('Form')).jumpOnStack('Comments');
  expect(open()).toEqual(['List', ERoute.ORDER, 'Comments']);
  (await from('Comments')).jumpOnStack('Comments');
  expect(open()).toEqual(['List', ERoute.ORDER, 'Comments']);
});

test('a guarded form holds a jump until the user agrees, and forgets it then', async () => {
  const form = await from('Form');
  const ask = vi.fn();
  const letGo = form.onGoBack(ask, true);
  form.jumpOnStack('Comments');
  expect(open().at(-1)).toBe('Form');
  expect(ask).toHaveBeenCalledExactlyOnceWith({ preventDefault: true });

  // As forms do: the guard is renewed, without holding, just before the answer is carried out.
  letGo();
  form.onGoBack(() => undefined);
  form.recall();
  expect(open()).toEqual(['List', ERoute.ORDER, 'Comments']);

  (await from('Comments')).navigate('Form');
  (await from('Form')).recall();
  expect(open()).toEqual(['List', ERoute.ORDER, 'Comments']);
});

test('who goes back after a held jump goes back', async () => {
  const form = await from('Form');
  const letGo = form.onGoBack(() => undefined, true);
  form.jumpOnStack('Comments');
  form.goBack();
  expect(open().at(-1)).toBe('Form');
  letGo();
  form.recall();
  expect(open()).toEqual(['List', ERoute.ORDER, 'Products']);
});

test('a modal route says so unless its caller objects', async () => {
  (await from('Form')).showModal('Comments', { id: 1 });
  expect(navigationRef.getCurrentRoute()?.params).toEqual({ isModal: true, id: 1 });
  (await from('Form')).navigate('List');
  expect(open()).toEqual(['List']);
  (await from('List')).showModal('Comments', { isModal: false });
  expect(navigationRef.getCurrentRoute()?.params).toEqual({ isModal: false });
});
