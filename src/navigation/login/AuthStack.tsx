/*
 * Registers the login as the single screen of a stack navigator, under the route name from the
 * schema.
 */
import { ERoute } from '~/schema';
import { createStackNavigator } from '../createStackNavigator';
import { LoginScreen } from './LoginScreen';

const Stack = createStackNavigator();

/** Screens for signed-out users. */
export const AuthStack = () => (
  <Stack.Navigator>
    <Stack.Screen name={ERoute.LOGIN} component={LoginScreen} />
  </Stack.Navigator>
);
