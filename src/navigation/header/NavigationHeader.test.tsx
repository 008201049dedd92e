/*
 * Shows the header in a browser with a real app store, to check its layout and its running time.
 * Each test starts its own app through `showHeader` and gets it back to change the store or send
 * device events.
 */
import { NavigationContainer } from '@react-navigation/native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { Provider } from 'react-redux';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { MobileStatuses } from '~/schema';
import { startApp } from '~tests/app';
import { show } from '~tests/show';
import { NavigationHeader } from './NavigationHeader';

async function showHeader(title: string) {
  const app = await startApp();
  // Registered before anything is shown, so the app is stopped even if the test fails.
  onTestFinished(() => app.stop());
  show(
    <Provider store={app.store}>
      <NavigationContainer documentTitle={{ enabled: false }}>
        <SafeAreaProvider>
          <NavigationHeader title={title} showBack showSync />
        </SafeAreaProvider>
      </NavigationContainer>
    </Provider>,
  );
  return app;
}

test('a long title can be read on a phone', async () => {
  await showHeader('Work Order Completion Smart Form');
  const title = page.getByRole('heading');
  await expect.element(title).toBeVisible();
  const { scrollWidth, clientWidth, scrollHeight, clientHeight } = title.element();
  // Text that is cut off would make the scroll size larger than the visible size.
  expect([scrollWidth, scrollHeight]).toEqual([clientWidth, clientHeight]);
  // Two lines of 24 take 48, which fits the bar's height of 64. A third would make 72.
  expect(clientHeight).toBeLessThan(64);
});

test('the running time is right as soon as the user comes back', async () => {
  // Only `Date` is faked. The real timers go on, as the waiting assertions need them.
  vi.useFakeTimers({ now: new Date(2026, 3, 30, 9), toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const app = await showHeader('Orders');
  app.store.dispatch.time.setTime({ status: MobileStatuses.IN_PROGRESS, timestamp: Date.now() });
  await expect.element(page.getByText('Work time: 0h 0min')).toBeVisible();
  // 80 minutes after the start. Moving the clock renders nothing by itself, so the text must
  // change through the event below.
  vi.setSystemTime(new Date(2026, 3, 30, 10, 20));
  app.device.tell('onAppStateChange', 'active');
  // The timer would correct it after 30 seconds.
  await expect.element(page.getByText('Work time: 1h 20min'), { timeout: 15_000 }).toBeVisible();
});
