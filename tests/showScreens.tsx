/*
 * Renders a stack navigator inside the store, the navigation container and the safe area, with an
 * empty screen at the bottom and the given screens registered above it. `showScreens` resolves
 * once the bottom screen is the current route, and the caller then navigates through
 * `navigationRef`.
 */
import { NavigationContainer } from '@react-navigation/native';
import type { ComponentType } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { Provider } from 'react-redux';
import { expect } from 'vitest';
import type { Store } from '~/core/store';
import { Alert } from '~/kit';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import { navigationRef } from '~/routing/navigationRef';
import type { ERoute } from '~/schema';
import { show } from './show';

const Stack = createStackNavigator();

/**
 * The name of the current route, or undefined while there is none.
 */
export const getRoute = () => navigationRef.getCurrentRoute()?.name;

/** Shows an empty screen, above which a test opens these others with `navigationRef`. */
export async function showScreens(
  store: Store,
  below: ERoute,
  screens: Partial<Record<ERoute, ComponentType>>,
) {
  show(
    <Provider store={store}>
      <NavigationContainer ref={navigationRef} documentTitle={{ enabled: false }}>
        <SafeAreaProvider>
          <Stack.Navigator>
            <Stack.Screen name={below}>{() => null}</Stack.Screen>
            {Object.entries(screens).map(([name, component]) => (
              <Stack.Screen key={name} name={name as ERoute} component={component} />
            ))}
          </Stack.Navigator>
        </SafeAreaProvider>
        <Alert />
      </NavigationContainer>
    </Provider>,
  );
  // React may render after `show` has returned, so this waits until the container has mounted.
  await expect.poll(getRoute).toBe(below);
}
