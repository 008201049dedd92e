import { SafeAreaProviderCompat } from '@react-navigation/elements';
import { NavigationContainer } from '@react-navigation/native';
import { Provider } from 'react-redux';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { startApp } from '~tests/app';
import { show } from '~tests/show';
import { NavigationHeader } from './NavigationHeader';

test('a long title can be read on a phone', async () => {
  const app = await startApp();
  show(
    <Provider store={app.store}>
      <NavigationContainer documentTitle={{ enabled: false }}>
        <SafeAreaProviderCompat>
          <NavigationHeader title="Work Order Completion Smart Form" showBack showSync />
        </SafeAreaProviderCompat>
      </NavigationContainer>
    </Provider>,
  );
  const title = page.getByRole('heading');
  await expect.element(title).toBeVisible();
  const { scrollWidth, clientWidth, scrollHeight, clientHeight } = title.element();
  expect([scrollWidth, scrollHeight]).toEqual([clientWidth, clientHeight]);
  expect(clientHeight).toBeLessThan(64);
  await app.stop();
});
