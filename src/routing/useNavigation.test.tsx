/*
 * Runs `useNavigation` in a real stack navigator and checks which routes are open, in which order,
 * and whether a route kept its key or was opened anew. Before each test the stack is brought to
 * ORDERS, ORDER, PRODUCTS_LIST, TICKET, while COMMENTS stays closed as a target. Each mounted
 * screen puts its navigation into a shared record, from which the tests act as that screen. Guards
 * come from `onGoBack`; a test releases one before `recall`, as a form does once the user has
 * agreed. The last function is checked by the compiler alone.
 */
import '~/dev/gallery/launch';
import { NavigationContainer } from '@react-navigation/native';
import { useEffect } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import type { Routes } from '~/navigation/routes/route';
import { ERoute } from '~/schema';
import { DefaultParams } from './DefaultParams';
import { navigationRef } from './navigationRef';
import type { Destination, ParamList } from './RouteParams';
import { type AppNavigation, useNavigation } from './useNavigation';
import type { useRouteParams } from './useRouteParams';

const Stack = createStackNavigator();
const { ORDERS, ORDER, PRODUCTS_LIST, TICKET, COMMENTS } = ERoute;
/**
 * The order matters: the first route is the one the stack starts with, and the setup opens the
 * second to the fourth.
 */
const names = [ORDERS, ORDER, PRODUCTS_LIST, TICKET, COMMENTS];
/**
 * Goes both into the context and into the stack's `initialParams`. A request is compared after
 * these defaults are added, so a COMMENTS opened without parameters must really hold `isLocked:
 * true` to count as the same.
 */
const defaults = { COMMENTS: { isLocked: true } };

/** The navigation of each screen that is open, by route. */
const navigations: Record<string, AppNavigation> = {};

/**
 * Stands in for every route. It draws nothing and only hands out its navigation, which knows the
 * route it belongs to.
 */
function Screen({ route }: { route: { name: string } }) {
  const navigation = useNavigation();
  useEffect(() => {
    navigations[route.name] = navigation;
    // Without this, `from` could answer with the navigation of a screen that has closed.
    return () => {
      delete navigations[route.name];
    };
  }, [navigation, route.name]);
  return null;
}

/**
 * Waits until the screen has mounted: a missing entry rejects, and `waitFor` tries again until the
 * time is up.
 */
const from = (name: string) =>
  vi.waitFor(() => navigations[name] ?? Promise.reject(new Error(`${name} isn't open.`)), {
    timeout: 45_000,
  });
/**
 * The names of the open routes from bottom to top, or an empty list while there is no state yet.
 */
const open = () => navigationRef.getRootState()?.routes.map(({ name }) => name) ?? [];

let unmount: () => void;

// Each test gets its own root and container, so its stack starts from the beginning.
beforeEach(async () => {
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  unmount = () => root.unmount();
  root.render(
    <NavigationContainer ref={navigationRef}>
      <DefaultParams value={defaults}>
        <Stack.Navigator>
          {names.map(name => (
            <Stack.Screen
              key={name}
              name={name}
              component={Screen}
              initialParams={name === COMMENTS ? defaults[name] : undefined}
            />
          ))}
        </Stack.Navigator>
      </DefaultParams>
    </NavigationContainer>,
  );
  // Actions can only be dispatched through the ref once the container is ready.
  await expect.poll(() => navigationRef.isReady()).toBe(true);
  for (const name of names.slice(1, 4)) {
    // A plain action of the library, so the setup doesn't depend on the `navigate` under test.
    navigationRef.dispatch({ type: 'NAVIGATE', payload: { name } });
    await from(name);
  }
  expect(open()).toEqual([ORDERS, ORDER, PRODUCTS_LIST, TICKET]);
});
afterEach(() => unmount());

// PRODUCTS_LIST and TICKET go, since a jump keeps only the route at place 0 and those that show an
// order.
test('a jump leaves the first route, the order and the target', async () => {
  (await from(TICKET)).jumpOnStack(COMMENTS);
  expect(open()).toEqual([ORDERS, ORDER, COMMENTS]);
});

const callback = async () => true;
/**
 * One row passes a copy of this list, which must count as equal: lists are compared by content,
 * functions not at all.
 */
const move = [ORDER, TICKET];

// Fourth row: COMMENTS is open with `isLocked: false`, and a jump without parameters asks for the
// default `true`, so it is opened anew. In the sixth row only a function is missing, so the screen
// stays.
test.each<[ParamList['COMMENTS'], ParamList['COMMENTS'], isOpenedAnew: boolean]>([
  [undefined, undefined, false],
  [undefined, { isLocked: true }, false],
  [undefined, { isLocked: false }, true],
  [{ isLocked: false }, undefined, true],
  [{ callback, move }, { move: [...move], callback: async () => true }, false],
  [{ callback }, {}, false],
  [{ move }, { move: [ORDER] }, true],
])('a jump from %j to the same route with %j opens it anew: %s', async (first, next, isOpenedAnew) => {
  (await from(TICKET)).jumpOnStack(COMMENTS, first);
  const before = navigationRef.getCurrentRoute()?.key;
  const comments = await from(COMMENTS);
  const ask = vi.fn();
  // The guard serves as a probe: it is asked only if the jump would replace the screen.
  const letGo = comments.onGoBack(ask, true);
  comments.jumpOnStack(COMMENTS, next);
  expect(navigationRef.getCurrentRoute()?.key).toBe(before);
  expect(ask).toHaveBeenCalledTimes(isOpenedAnew ? 1 : 0);
  // Guards are kept by route name outside of the component tree, so this one would outlast the
  // unmounting.
  if (!isOpenedAnew) return letGo();

  // The held jump first closes the form with a new step back, which a guard still in place would
  // stop again.
  letGo();
  comments.recall();
  expect(open()).toEqual([ORDERS, ORDER, COMMENTS]);
  expect(navigationRef.getCurrentRoute()).not.toMatchObject({ key: before });
  expect(navigationRef.getCurrentRoute()?.params).toEqual({ ...defaults.COMMENTS, ...next });
});

test('a guarded form holds a jump until the user agrees, and forgets it then', async () => {
  const form = await from(TICKET);
  const ask = vi.fn();
  const letGo = form.onGoBack(ask, true);
  form.jumpOnStack(COMMENTS);
  expect(open().at(-1)).toBe(TICKET);
  // The exact argument shows that the jump itself asked. A guard asked because its screen is being
  // removed also gets `isStepBack`.
  expect(ask).toHaveBeenCalledExactlyOnceWith({ preventDefault: true });

  // As forms do: the guard is renewed, without holding, just before the answer is carried out.
  letGo();
  form.onGoBack(() => undefined);
  form.recall();
  expect(open()).toEqual([ORDERS, ORDER, COMMENTS]);

  (await from(COMMENTS)).navigate(TICKET);
  // Nothing is held any more, so this is a plain step back that takes off the TICKET just opened.
  (await from(TICKET)).recall();
  expect(open()).toEqual([ORDERS, ORDER, COMMENTS]);
});

test('a form that was edited while its list lay above it holds a jump, too', async () => {
  const form = await from(TICKET);
  form.navigate(COMMENTS);
  const ask = vi.fn();
  // COMMENTS has the focus here, yet the guard must be filed under TICKET, the form's own route.
  // The later jump looks it up there.
  const letGo = form.onGoBack(ask, true);
  (await from(COMMENTS)).goBack();
  form.jumpOnStack(COMMENTS);
  expect(open().at(-1)).toBe(TICKET);
  expect(ask).toHaveBeenCalledOnce();
  letGo();
  form.recall();
  expect(open()).toEqual([ORDERS, ORDER, COMMENTS]);
});

test('another entry of a list opens as soon as the user agrees to leave the edited one', async () => {
  const list = await from(TICKET);
  list.openBeside(COMMENTS, { isLocked: false });
  const form = await from(COMMENTS);
  const { key } = navigationRef.getCurrentRoute() ?? {};
  const ask = vi.fn();
  const letGo = form.onGoBack(ask, true);
  // The same entry is on top already, so nothing is removed and nobody is asked.
  list.openBeside(COMMENTS, { isLocked: false });
  expect(ask).not.toHaveBeenCalled();
  list.openBeside(COMMENTS, { isLocked: true });
  expect(ask).toHaveBeenCalledOnce();
  expect(navigationRef.getCurrentRoute()).toMatchObject({ key, params: { isLocked: false } });

  letGo();
  // Carries out the held reset, which closes the old entry and opens the new one in one step.
  form.recall();
  expect(open()).toEqual([ORDERS, ORDER, PRODUCTS_LIST, TICKET, COMMENTS]);
  expect(navigationRef.getCurrentRoute()?.params).toEqual({ isLocked: true });
  expect(navigationRef.getCurrentRoute()?.key).not.toBe(key);
});

test.each(['navigate', 'openBeside'] as const)('%s shows another entry in a new screen', async how => {
  const list = await from(PRODUCTS_LIST);
  // A list can have unsaved input itself. It stays open, so nobody needs to be asked.
  list.onGoBack(() => undefined, true);
  list[how](COMMENTS, { isLocked: false });
  const { key } = navigationRef.getCurrentRoute() ?? {};
  list[how](COMMENTS, { isLocked: false });
  expect(navigationRef.getCurrentRoute()?.key).toBe(key);
  // Both ways replace the entry, but `navigate` keeps TICKET beneath it, whereas `openBeside` cuts
  // the stack right above the list.
  list[how](COMMENTS, { isLocked: true });
  expect(navigationRef.getCurrentRoute()?.key).not.toBe(key);
  // What was open above the list has made room for its entry.
  expect(open()).toEqual([ORDERS, ORDER, PRODUCTS_LIST, ...(how === 'navigate' ? [TICKET] : []), COMMENTS]);
});

test('who goes back after a held jump goes back', async () => {
  const form = await from(TICKET);
  const letGo = form.onGoBack(() => undefined, true);
  form.jumpOnStack(COMMENTS);
  // The step back is held as well and takes the place of the held jump: only the latest wish of a
  // route is kept.
  form.goBack();
  expect(open().at(-1)).toBe(TICKET);
  letGo();
  form.recall();
  expect(open()).toEqual([ORDERS, ORDER, PRODUCTS_LIST]);
});

test('a modal route says so unless its caller objects', async () => {
  // PRODUCTS_LIST is open already, but without parameters, so it is opened anew with these.
  (await from(TICKET)).showModal(PRODUCTS_LIST, { isLocked: true });
  expect(navigationRef.getCurrentRoute()?.params).toEqual({ isModal: true, isLocked: true });
  (await from(TICKET)).navigate(ORDERS);
  expect(open()).toEqual([ORDERS]);
  (await from(ORDERS)).showModal(PRODUCTS_LIST, { isModal: false });
  expect(navigationRef.getCurrentRoute()?.params).toEqual({ isModal: false });
});

test('pop closes as many screens as it is told to', async () => {
  (await from(TICKET)).pop(2);
  expect(open()).toEqual([ORDERS, ORDER]);
});

/** Nobody calls it: the type check alone reads it, and fails where it finds no error after all. */
function _refused({ navigate, jumpOnStack, showModal }: AppNavigation) {
  // This call has to compile. It shows that the refusals below are due to their arguments and not
  // to the signature.
  navigate(ERoute.REASSIGN_MODAL, { wosaId: '1' });
  // @ts-expect-error: no such route
  navigate('ORDRE');
  // @ts-expect-error: the assignment is missing
  navigate(ERoute.REASSIGN_MODAL);
  // @ts-expect-error: no such parameter
  jumpOnStack(ORDER, { wosaId: '1' });
  // @ts-expect-error: no such list
  showModal(ERoute.FILTERS, { type: 'pumps' });
  // @ts-expect-error: no parameter of this route
  type _Read = ReturnType<typeof useRouteParams<'FILTERS'>>['wosaId'];
  // @ts-expect-error: no such parameter
  const _routes: Routes = { ORDER: { title: 'OrderDetails.navHeader', params: { wosaId: '1' } } };
  // @ts-expect-error: the list is missing
  const _gate: Destination = { name: ERoute.FILTERS };
}
