import { NavigationContainer } from '@react-navigation/native';
import { Provider } from 'react-redux';
import { expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { testIds } from '~/components/testIds';
import { HomeTabs } from '~/navigation/HomeTabs';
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
  const app = await startApp({ cloud: {} });
  onTestFinished(() => app.stop());
  showHome(app);
  const empty = page.getByTestId(testIds.empty.orders);
  await expect.element(page.getByTestId(testIds.orders.screen)).toBeVisible();
  await app.store.dispatch.app.syncApp();
  await app.store.dispatch.orders.getOrders();
  await expect.element(empty).not.toBeInTheDocument();
  await app.store.dispatch.workOrderSchedulingAssignment.getWorkOrderSchedulingAssignments();
  await expect.element(empty).toBeVisible();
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
    await expect.poll(() => list.scrollHeight - list.clientHeight).toBeGreaterThan(place);
    list.scrollTop = place;
  }
  expect(titles.elements().length).toBeLessThan(40);

  await userEvent.click(page.getByRole('textbox'));
  await userEvent.keyboard('check');
  // The list is shorter now and has scrolled to its top. The text field must keep the focus.
  await expect.poll(() => list.scrollTop).toBe(0);
  await userEvent.keyboard(' 1234');
  await expect
    .poll(() => titles.elements().map(({ textContent }) => textContent))
    .toEqual(['Routine check 1234']);
});
