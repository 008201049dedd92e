/*
 * Opens the catalogue screen with settings whose address can't be used, and expects the message to
 * name that address instead of a general error.
 */
import { NavigationContainer } from '@react-navigation/native';
import { Provider } from 'react-redux';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { ConfigProvider } from '~/hooks/config';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import { startApp } from '~tests/app';
import { show } from '~tests/show';
import { ExternalCatalogScreen } from './ExternalCatalogScreen';

const Stack = createStackNavigator();

test('names the address of a catalogue that leads to no page', async () => {
  // The hook is filled in because a missing one fails earlier, with the general message.
  const ExternalCatalogProvider = { Url: 'shop.example', HookUrl: 'bought' };
  // Without a storage location the screen would show its alert and not look for a provider at all.
  const { store, stop } = await startApp({
    user: { Email: 'ada@example.com', StorageLocations: ['north~van'] },
    cloud: { records: { GlobalSettings: [{ GlobalSettingsId: 'GLOBAL_SETTING', ExternalCatalogProvider }] } },
  });
  // Registered before anything is rendered, so the app stops even if an expectation fails.
  onTestFinished(stop);
  show(
    <Provider store={store}>
      <ConfigProvider>
        <NavigationContainer documentTitle={{ enabled: false }}>
          <Stack.Navigator>
            <Stack.Screen name="EXTERNAL_CATALOG" component={ExternalCatalogScreen} />
          </Stack.Navigator>
        </NavigationContainer>
      </ConfigProvider>
    </Provider>,
  );
  await expect.element(page.getByText("Could not open url 'shop.example'")).toBeVisible();
});
