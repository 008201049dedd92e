import { createStackNavigator } from '@react-navigation/stack';
import { ERoute } from '~/schema';
import { LoginScreen } from './LoginScreen';

const Stack = createStackNavigator();

/** Screens for signed-out users. */
export const AuthStack = () => (
  <Stack.Navigator screenOptions={{ headerShown: false, cardStyle: { flex: 1 } }}>
    <Stack.Screen name={ERoute.LOGIN} component={LoginScreen} />
  </Stack.Navigator>
);
