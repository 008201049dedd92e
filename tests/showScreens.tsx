import { NavigationContainer } from '@react-navigation/native';
import { createStackNavigator } from '@react-navigation/stack';
import type { ComponentType } from 'react';
import { Provider } from 'react-redux';
import { expect } from 'vitest';
import type { Store } from '~/core/store';
import { Alert } from '~/kit';
import { navigationRef } from '~/routing/navigationRef';
import type { ParamList } from '~/routing/RouteParams';
import type { ERoute } from '~/schema';
import { show } from './show';

const Stack = createStackNavigator<ParamList>();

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
        <Stack.Navigator screenOptions={{ headerShown: false, cardStyle: { flex: 1 } }}>
          <Stack.Screen name={below}>{() => null}</Stack.Screen>
          {Object.entries(screens).map(([name, component]) => (
            <Stack.Screen key={name} name={name as ERoute} component={component} />
          ))}
        </Stack.Navigator>
        <Alert />
      </NavigationContainer>
    </Provider>,
  );
  await expect.poll(getRoute).toBe(below);
}
