/*
 * Opens the hierarchy screen on sample assets, a hall with a filter that has sixty modules, and
 * checks that levels appear only when opened and stop at fifty. It also checks that selecting
 * another asset replaces the tree.
 */
import { NavigationContainer } from '@react-navigation/native';
import { Provider } from 'react-redux';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import { startApp } from '~tests/app';
import { show } from '~tests/show';
import { AssetHierarchyScreen } from './AssetHierarchyScreen';

const Stack = createStackNavigator();

test('the parts of an asset open level by level, fifty at most', async () => {
  // Sixty modules exceed the limit by ten, and the numbers 10 to 69 all have two digits.
  const modules = Array.from({ length: 60 }, (_, index) => ({
    AssetId: `M-${10 + index}`,
    Title: `Module ${10 + index}`,
    SuperiorAssetId: 'filter',
  }));
  const app = await startApp({
    records: {
      Asset: [
        { AssetId: 'hall', Title: 'Pump hall' },
        { AssetId: 'filter', Title: 'Filter', SuperiorAssetId: 'hall' },
        ...modules,
      ],
    },
  });
  onTestFinished(() => app.stop());
  // The screen takes its root from the store and not from route parameters, so the selection comes
  // before the first render.
  app.store.dispatch.assets.setSelected('hall');
  show(
    <Provider store={app.store}>
      <NavigationContainer documentTitle={{ enabled: false }}>
        <Stack.Navigator>
          <Stack.Screen name="Tree" component={AssetHierarchyScreen} />
        </Stack.Navigator>
      </NavigationContainer>
    </Provider>,
  );
  const modulesShown = () => page.getByText(/^Module/).elements().length;
  await page.getByText('Pump hall').click();
  await page.getByText('Filter', { exact: true }).click();
  await expect.poll(modulesShown).toBe(50);
  await expect.element(page.getByText('There are too many Assets to show them all.')).toBeInTheDocument();

  await page.getByText('Pump hall').click();
  // Closing the hall removes everything below it, the opened filter included.
  expect(modulesShown()).toBe(0);
  app.store.dispatch.assets.setSelected('filter');
  await expect.element(page.getByText('Pump hall')).not.toBeInTheDocument();
  // The filter is now the root and starts closed although it was open before, so it has to be
  // pressed again.
  await page.getByText('Filter', { exact: true }).click();
  await expect.poll(modulesShown).toBe(50);
});
