/*
 * Runs the home tabs in a real browser against a started app and checks what the user sees while
 * records load, the date changes or a long list is scrolled and searched. Each test starts its own
 * app, registers its stop at once so that a failing test cleans up too, and then renders through
 * `showHome`. Two tests record every DOM change with a `MutationObserver`, because a brief wrong
 * state would be gone before a later assertion looked.
 */
import { NavigationContainer } from '@react-navigation/native';
import { Provider } from 'react-redux';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { testIds } from '~/components/testIds';
import { ESync } from '~/core/sync';
import { fetchFonts } from '~/device/look';
import { HomeTabs } from '~/navigation/HomeTabs';
import { bridge } from '~/platform';
import { MobileStatuses } from '~/schema';
import { startApp } from '~tests/app';
import { manyOrders } from '~tests/manyOrders';
import { startWithOrder } from '~tests/order';
import { show } from '~tests/show';

const showHome = (app: Awaited<ReturnType<typeof startApp>>) =>
  show(
    <Provider store={app.store}>
      <NavigationContainer>
        <HomeTabs />
      </NavigationContainer>
    </Provider>,
  );

test('says that there are no orders only when that is known', async () => {
  const app = await startApp();
  onTestFinished(() => app.stop());
  showHome(app);
  const empty = page.getByTestId(testIds.empty.orders);
  await expect.element(page.getByTestId(testIds.orders.screen)).toBeVisible();
  const { dispatch } = app.store;
  // Before the first sync an empty pool would tell nothing.
  dispatch.app.setSynced(true);
  // Orders alone don't settle whether the list is empty. The message may appear only after the
  // assignments have been read as well.
  await dispatch.orders.getOrders();
  expect(empty.query()).toBeNull();
  await dispatch.workOrderSchedulingAssignment.getWorkOrderSchedulingAssignments();
  // The first list doesn't wait for a moment in which nothing changes, since there is none during a start.
  expect(empty.query()).not.toBeNull();
});

test.each([
  ['complete', true],
  ['there although its tasks cannot be read', false],
])('after a start, a card appears in one piece: %s', async (_, isReadable) => {
  const app = await startWithOrder();
  onTestFinished(() => app.stop());
  // The timer is started before the restart, so the new start has a running time to bring back.
  await app.store.dispatch.time.startTime(MobileStatuses.IN_PROGRESS);
  await app.restart();
  // The original `call` is kept before it is replaced. The new function passes all other pools to
  // it without delay.
  const { call } = bridge();
  bridge().call = (asked, succeed, fail) => {
    if (asked.parameters?.poolname !== 'WorkOrderTask') return call(asked, succeed, fail);
    // Long enough for a card without its tasks to show.
    setTimeout(() => (isReadable ? call(asked, succeed, fail) : fail('The disk has failed.')), 500);
  };
  showHome(app);
  // A set keeps each different text of the card once, however many DOM changes repeat it.
  const seen = new Set<string | null | undefined>();
  let isTimed: boolean | undefined;
  const watch = new MutationObserver(() => {
    const title = document.querySelector(`[data-testid="${testIds.order.title}-0"]`);
    if (!title) return;
    seen.add(title.closest('[role=link]')?.textContent);
    // `??=` stores the value at the first sighting of the card. A stored `false` is not nullish,
    // so a timer that starts later can't turn it into `true`.
    isTimed ??= Boolean(app.store.getState().time.timestamp);
  });
  watch.observe(document.body, { childList: true, subtree: true, characterData: true });
  // A rejected sync must not end the test here, since the second case lets the reading of the
  // tasks fail on purpose.
  await app.store.dispatch.app.syncAppData(ESync.FULL).catch(() => undefined);
  await expect.element(page.getByTestId(`${testIds.order.title}-0`)).toBeVisible();
  watch.disconnect();
  // Comparing with a list of one entry also proves that the card had a single text. A card that
  // first appeared without its tasks and then gained them would give `[false, true]`.
  expect(Array.from(seen, text => text?.includes('Task 0010'))).toEqual([isReadable]);
  // The header shows the running timer by then.
  expect(isTimed).toBe(true);
});

test('on a tablet, the search and the tabs keep their places while the first records are loaded', async () => {
  const app = await startWithOrder({
    ...manyOrders(20),
    MobileSettings: [{ MobileSettingsId: 'all', Organizations: ['north'], Calendar: { IsVisible: true } }],
  });
  onTestFinished(() => app.stop());
  await app.restart();
  // As after the first login.
  app.store.dispatch.mobileSettings.setMobileSettings({});
  // Fonts are loaded before measuring, since one that arrived later could change the widths of the
  // tabs.
  await fetchFonts();
  await page.viewport(1024, 768);
  onTestFinished(() => page.viewport(390, 844));
  showHome(app);
  await expect.element(page.getByRole('textbox')).toBeVisible();
  /** Where each part has been, as "name x width". */
  const places = new Set<string>();
  const note = () => {
    for (const part of document.querySelectorAll('input, [role=tab]'))
      places.add(`${part.ariaLabel || part.tagName} ${part.getBoundingClientRect().x} ${part.clientWidth}`);
  };
  // The observer reports only later changes, so the first places are noted by hand.
  note();
  const watch = new MutationObserver(note);
  watch.observe(document.body, { childList: true, subtree: true, characterData: true });
  await app.store.dispatch.app.syncAppData(ESync.FULL);
  await expect.element(page.getByText(/^2\d Work Orders/)).toBeVisible();
  watch.disconnect();
  // Cuts off position and width, so "INPUT 10 300" becomes "INPUT". Had the field also been seen
  // as "INPUT 10 280", "INPUT" would be in the array twice and the comparison below would fail.
  const names = Array.from(places, place => place.replace(/( [\d.]+){2}$/, ''));
  expect(names.sort()).toEqual(['Calendar', 'INPUT', 'My Work Orders']);
});

test('a filter by date goes on to the new day', async () => {
  // Months count from 0, so this is 30 April 2026 at 23:00. Only `Date` is faked: real timers must
  // go on for the assertions that wait.
  vi.useFakeTimers({ now: new Date(2026, 3, 30, 23), toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  // Read after the clock is faked, so the order starts on 30 April and lies before the range once
  // that begins on 1 May.
  const StartDate = Date.now();
  const app = await startWithOrder({
    WorkOrder: [{ OrderId: 'pump', OrderTypeId: 'REPAIR', Title: 'Mend the pump', StartDate }],
  });
  onTestFinished(() => app.stop());
  const value = { PreferredStartDate: ['WEEK'] };
  app.store.dispatch.filters.setActiveFilters({ key: 'orders', name: 'filters', value });
  showHome(app);
  await expect.element(page.getByText('Mend the pump')).toBeVisible();
  vi.setSystemTime(new Date(2026, 4, 1, 7));
  // Setting the clock raises no event by itself. The app is told that it has become active, as
  // when the user comes back to it the next morning.
  app.device.tell('onAppStateChange', 'active');
  await expect.element(page.getByTestId(testIds.empty.orders)).toBeVisible();
});

test('renders only the visible ones of 2,000 orders, and a search from far down the list works', async () => {
  const app = await startWithOrder(manyOrders());
  onTestFinished(() => app.stop());
  showHome(app);
  const titles = page.getByTestId(new RegExp(`^${testIds.order.title}`));
  await expect.element(titles.first()).toHaveTextContent('Mend the pump');

  const screen = page.getByTestId(testIds.orders.screen).element();
  const isScrolling = (part: Element) => getComputedStyle(part).overflowY === 'auto';
  const list = [...screen.querySelectorAll('*')].find(isScrolling) as Element;
  for (let place = 500; place <= 5000; place += 500) {
    // The difference is the furthest `scrollTop` the list can reach, and the browser would cut a
    // larger value down to it. Each step therefore waits until enough rows have been added.
    await expect.poll(() => list.scrollHeight - list.clientHeight).toBeGreaterThan(place);
    list.scrollTop = place;
  }
  // Counts the titles in the DOM after scrolling down to 5000, so rows left far above must have
  // been removed again.
  expect(titles.elements().length).toBeLessThan(40);

  await userEvent.click(page.getByRole('textbox'));
  await userEvent.keyboard('check');
  // The list is shorter now and has scrolled to its top. The text field must keep the focus.
  await expect.poll(() => list.scrollTop).toBe(0);
  // Typed without another click: had the field lost the focus, these characters would not reach it
  // and the list would not narrow to one order.
  await userEvent.keyboard(' 1234');
  await expect
    .poll(() => titles.elements().map(({ textContent }) => textContent))
    .toEqual(['Routine check 1234']);
});
