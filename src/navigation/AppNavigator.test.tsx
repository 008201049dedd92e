/*
 * Runs the whole navigation in a browser, each test with a signed-in user and a newly drawn root
 * navigator from the hook before it. Tests steer by clicks and by actions sent through the shared
 * navigation ref, then check the page, the routes or the store. `app` holds the running app: the
 * hooks start and stop it, and the tests use its store and simulated device. The ref and `screens`
 * belong to their modules and outlive a test, so a test that replaces a screen or the clock puts
 * it back when it finishes.
 */
import { CommonActions, NavigationContainer } from '@react-navigation/native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Text } from '~/components';
import { ValidationProvider } from '~/components/checks/ValidationProvider';
import { Modal } from '~/components/overlays/Modal';
import { testIds } from '~/components/testIds';
import { Integration } from '~/core/integration';
import { logIn } from '~/core/login';
import { writeNote } from '~/device/deletion';
import { ConfigProvider } from '~/hooks/config';
import { navigationRef } from '~/routing/navigationRef';
import { returnToOrders } from '~/routing/returnToOrders';
import { ERoute, FILTER_TYPES, MobileStatuses } from '~/schema';
import { startApp } from '~tests/app';
import { PASSWORD } from '~tests/device';
import { show } from '~tests/show';
import { RootNavigator } from './RootNavigator';
import { screens } from './screens';

let app: Awaited<ReturnType<typeof startApp>>;

beforeEach(async () => {
  const Organizations = ['north'];
  // Otherwise the app warns of unsent work that the browser may delete, and of the last test's device, which is gone.
  vi.spyOn(navigator.storage, 'persisted').mockResolvedValue(true);
  writeNote();
  // Only INVENTORY has a level above 0. The menu test relies on that: it expects an entry for the
  // inventory and none for TIMES, although an action can still open that route. Of the optional
  // tabs only the calendar is visible, so the bar has two buttons, orders and calendar.
  app = await startApp({
    user: {
      Email: 'ada@example.com',
      FirstName: 'Ada',
      MainOrganizationId: 'north',
      Organizations,
      Roles: [{ RoleAssignmentId: 'technician' }],
    },
    cloud: {
      records: {
        MobileSettings: [{ MobileSettingsId: 'm', Organizations, Calendar: { IsVisible: true } }],
        WorkOrderSettings: [{ WorkOrderSettingsId: 'w', Organizations }],
        RoleAssignment: [
          {
            RoleAssignmentId: 'technician',
            Type: 'MOBILE',
            Permissions: [
              { Name: 'INVENTORY', Level: 1 },
              { Name: 'TIMES', Level: 0 },
            ],
          },
        ],
      },
    },
  });
  show(
    <Provider store={app.store}>
      <ValidationProvider>
        <ConfigProvider>
          <NavigationContainer ref={navigationRef} documentTitle={{ enabled: false }}>
            <SafeAreaProvider>
              <RootNavigator />
            </SafeAreaProvider>
            <Modal />
          </NavigationContainer>
        </ConfigProvider>
      </ValidationProvider>
    </Provider>,
  );
  // The calendar tab needs the mobile settings, so its button shows that they have arrived. The
  // loading mark has to go as well, or a test would begin in the middle of the first sync.
  await expect.element(page.getByTestId(testIds.tabs.calendar)).toBeVisible();
  await expect.element(page.getByTestId(testIds.root.loading)).not.toBeInTheDocument();
});
afterEach(async () => {
  vi.unstubAllEnvs();
  await app.stop();
});

/**
 * `shown` differs from `route` where a route is itself a navigator, because the ref reports the
 * innermost screen: ORDERS_DETAILS_STACK ends on ORDER_DETAILS. The route is polled since nested
 * navigators only add their state once they are drawn.
 */
async function open(route: string, shown = route) {
  navigationRef.dispatch(CommonActions.navigate(route));
  await expect.poll(() => navigationRef.getCurrentRoute()?.name).toBe(shown);
}

/**
 * Returns the pending assertion, so callers must await it.
 */
const hasTitle = (text: string) =>
  expect.element(page.getByRole('heading', { name: text, exact: true })).toBeVisible();

test('the menu offers the destinations that the user may open, and each opens with its first screen', async () => {
  await page.getByTestId(testIds.header.burgerMenuButton).click();
  const menu = page.getByRole('dialog', { name: 'Menu' });
  await expect.element(menu.getByText('Ada')).toBeVisible();
  // `elements()` reads the page once and doesn't retry, hence the wait for the user's name before
  // it. The comparison below also fixes the order of the entries.
  const offered = menu.getByTestId(/^drawer/).elements();
  expect(offered.map(element => element.dataset.testid)).toEqual([
    testIds.drawer.orders,
    testIds.drawer.ticketList,
    testIds.drawer.inventory,
    testIds.drawer.logout,
  ]);

  await page.getByTestId(testIds.drawer.inventory).click();
  await hasTitle('Inventory');
  // The inventory is left while its details are open. Coming back from another destination must
  // show its first screen again.
  await open(ERoute.PRODUCT_DETAILS);
  await open(ERoute.TIMES);
  await open(ERoute.INVENTORY);
  await hasTitle('Inventory');
});

test('the tab of the orders stays where the mobile settings are missing', async () => {
  // Without a settings id, only the loaded orders still tell the bar that it may draw its buttons.
  // The orders tab depends on no setting, so it is the one that remains.
  app.store.dispatch.mobileSettings.setMobileSettings({});
  await expect.element(page.getByTestId(testIds.tabs.calendar)).not.toBeInTheDocument();
  await expect.element(page.getByTestId(testIds.tabs.orders)).toBeVisible();
});

/**
 * Lies outside the component so that the test can mend `Stock` without replacing it.
 */
let isBroken = true;
function Stock() {
  if (isBroken) throw new Error('No list.');
  return <Text>Stock</Text>;
}

test('a screen that fails leaves all others usable, and is drawn again after a sync', async () => {
  const { INVENTORY } = screens;
  // The object is changed in place, because other modules hold the same one. The original returns
  // even if an assertion fails.
  Object.assign(screens, { INVENTORY: Stock });
  onTestFinished(() => void Object.assign(screens, { INVENTORY }));

  await open(ERoute.INVENTORY);
  await expect.element(page.getByText('Ooops!')).toBeVisible();
  expect(app.device.errors.join()).toContain('Cannot draw the screen INVENTORY');
  // The header outlives the failed screen, so the user can still leave it or start a sync.
  await hasTitle('Inventory');
  await open(ERoute.TIMES);
  await expect.element(page.getByText('Ooops!')).not.toBeInTheDocument();
  await open(ERoute.INVENTORY);
  // Changed only after the route is open again, so that the sync, and not the navigation, accounts
  // for the new drawing.
  isBroken = false;
  await page.getByTestId(testIds.header.syncButton).click();
  await expect.element(page.getByText('Stock')).toBeVisible();
});

test('leaving an order in progress leads back to the Orders tab, and the timer continues', async () => {
  // Starts on another tab, so that ending on the orders is a real change.
  await page.getByTestId(testIds.tabs.calendar).click();
  app.store.dispatch.workOrderSchedulingAssignment.setSelectedId('pump');
  await open(ERoute.ORDER);
  await app.store.dispatch.time.startTime(MobileStatuses.TRAVEL_TO);
  await open(ERoute.ORDERS_DETAILS_STACK, ERoute.ORDER_DETAILS);
  await open(ERoute.COMMENTS);
  await hasTitle('Comments');

  returnToOrders();
  await hasTitle('My Work Orders');
  const tab = page.getByRole('tab', { name: 'My Work Orders' });
  await expect.element(tab).toHaveAttribute('aria-selected', 'true');
  await expect.element(page.getByText('Travel time: 0h 0min')).toBeVisible();
  // One root route means that the order's stack is removed, not just covered by a second app
  // stack.
  expect(navigationRef.getRootState()?.routes).toHaveLength(1);
});

test('missing settings close an order beside the lists, but not one in work', async () => {
  const { appError, workOrderSchedulingAssignment } = app.store.dispatch;
  const getSelected = () => app.store.getState().workOrderSchedulingAssignment.selectedId;
  workOrderSchedulingAssignment.setSelectedId('pump');
  await open(ERoute.ORDER);
  await open(ERoute.ORDERS_DETAILS_STACK, ERoute.ORDER_DETAILS);
  // The order's stack covers the app here, so the home destination has no focus and keeps its
  // lists despite the error. Otherwise the tabs would unmount and deselect the order.
  appError.setError({ key: 'MissingMobileSettings' });
  await open(ERoute.COMMENTS);
  expect(getSelected()).toBe('pump');
  appError.resetError();
  // With `pop` the action goes back to the app stack that lies below, instead of adding another
  // one on top.
  navigationRef.dispatch(CommonActions.navigate(ERoute.APP_STACK, undefined, { pop: true }));
  await expect.poll(() => navigationRef.getCurrentRoute()?.name).toBe(ERoute.ORDER);
  expect(getSelected()).toBe('pump');

  // Now nothing covers the lists. The error replaces the tabs, and their cleanup deselects the
  // order.
  appError.setError({ key: 'MissingMobileSettings' });
  await expect.element(page.getByText('Mobile Settings Missing')).toBeVisible();
  expect(getSelected()).toBe('');
});

test('the calendar and "My times" select each new day, unless the user looks at another one', async () => {
  // Months count from 0, so the clock starts on 30 April 2026 at 23:00. `setTimeout` stays real,
  // as the pause near the end needs it.
  vi.useFakeTimers({ now: new Date(2026, 3, 30, 23), toFake: ['Date', 'setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  const day = (name: string) => page.getByTestId(testIds.calendar.weak).getByRole('button', { name });
  const isSelected = (name: string) => expect.element(day(name)).toHaveAttribute('aria-pressed', 'true');
  // Imitates a device that slept: the clock jumps to 7:00 on a day in May without running any
  // interval, and then the app is told that it is active.
  const wakeUp = (date: number) => {
    vi.setSystemTime(new Date(2026, 4, date, 7));
    app.device.tell('onAppStateChange', 'active');
  };
  await open(ERoute.CALENDAR);
  await isSelected('Thursday, 30 April 2026');
  // Two hours lead from 23:00 to 1:00 on 1 May, and the intervals that are due run on the way.
  vi.advanceTimersByTime(2 * 60 * 60_000);
  await isSelected('Friday, 1 May 2026');
  await hasTitle('Tomorrow');
  await day('Sunday, 3 May 2026').click({ position: { x: 20, y: 36 } });
  wakeUp(2);
  // Sunday is selected already, so checking it alone would pass before the app has noticed the new
  // day. This heading can only appear afterwards.
  await hasTitle('Yesterday');
  await isSelected('Sunday, 3 May 2026');

  await open(ERoute.TIMES);
  await isSelected('Saturday, 2 May 2026');
  wakeUp(3);
  await isSelected('Sunday, 3 May 2026');
  await expect.element(day('Sunday, 3 May 2026')).toBeEnabled();
  // A period stays, although it ends on the last day.
  for (const name of ['Saturday, 2 May 2026', 'Sunday, 3 May 2026'])
    await day(name).click({ position: { x: 20, y: 36 } });
  wakeUp(4);
  // The next checks expect that nothing happens and would pass at once. The pause gives the app
  // time to select the new day by mistake.
  await new Promise(resolve => setTimeout(resolve, 100));
  await expect.element(day('Monday, 4 May 2026')).not.toBeInTheDocument();
  await isSelected('Saturday, 2 May 2026');
});

test('nothing below the header moves when the timer starts', async () => {
  const header = page.getByRole('banner');
  const getHeight = () => header.element().getBoundingClientRect().height;
  // Taken before the timer shows. An equal height afterwards means that the content below has kept
  // its place.
  const height = getHeight();
  app.store.dispatch.time.setTime({ status: MobileStatuses.IN_PROGRESS, timestamp: Date.now() });
  await expect.element(header.getByText('Work time: 0h 0min')).toBeVisible();
  expect(getHeight()).toBe(height);
});

test('ten presses on the header open the developer settings, but only if the build has an access code', async () => {
  const pressTenTimes = async () => {
    for (let press = 0; press < 10; press++)
      await page.getByTestId(testIds.header.devSettings).last().click();
  };
  vi.stubEnv('VITE_ACCESS_CODE', '');
  await open(ERoute.INVENTORY);
  await pressTenTimes();
  expect(navigationRef.getCurrentRoute()?.name).toBe(ERoute.INVENTORY);
  // The route of the developer settings exists in both rounds, so the first one shows that the
  // presses themselves are ignored.
  vi.stubEnv('VITE_ACCESS_CODE', '1234');
  await open(ERoute.TIMES);
  await pressTenTimes();
  await expect.poll(() => navigationRef.getCurrentRoute()?.name).toBe(ERoute.DEV_SETTINGS);
});

test('a refused session leads to the login, whatever lies over the app, and turns the camera off', async () => {
  const getRoutes = () => navigationRef.getRootState()?.routes.map(({ name }) => name);
  // The spy still calls the real method and keeps its result, which gives the test the camera's
  // stream later.
  const startCamera = vi.spyOn(navigator.mediaDevices, 'getUserMedia');
  // Sent directly, because `open` can't pass parameters. The screens that follow pile up on top of
  // this one, with the camera last so that it is running when the session ends.
  navigationRef.dispatch(CommonActions.navigate(ERoute.FILTERS, { type: FILTER_TYPES.orders }));
  for (const route of [
    ERoute.DEV_SETTINGS,
    ERoute.ORDER_EDIT_MODAL,
    ERoute.TASK_ADD_MODAL,
    ERoute.ASSET_PICKER_VIEW,
    ERoute.ATTACHMENT_SELECTION_POPOVER,
    ERoute.CAMERA,
  ])
    await open(route);
  await expect.element(page.getByRole('button', { name: 'Take picture' })).toBeEnabled();
  app.device.cloud.endSessions();
  // This call only serves to meet the refusal. Its own failure doesn't matter, as the test watches
  // what the app does about it.
  await Integration.call('read-comments', {}).catch(() => undefined);

  await expect.element(page.getByText('Your account could not be authenticated!')).toBeVisible();
  expect(getRoutes()).toEqual([ERoute.AUTH_STACK]);
  // A stream is inactive once all its tracks have ended. If the camera had never started, the
  // value would be undefined and the check would fail.
  expect((await startCamera.mock.results[0]?.value)?.active).toBe(false);

  await page.getByTestId(testIds.errorModal.close).click();
  await expect.element(page.getByTestId(testIds.login.submit)).toBeVisible();
  await logIn({ email: 'ada@example.com', password: PASSWORD });
  await hasTitle('My Work Orders');
  // None of the screens that were open before may return with the new session.
  expect(getRoutes()).toEqual([ERoute.APP_STACK]);
});
