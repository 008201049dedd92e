import { createStackNavigator } from '@react-navigation/stack';
import { ERoute } from '~/schema';
import { LoginScreen } from './LoginScreen';

const Stack = createStackNavigator();

/** What there is for who isn't signed in. */
export const AuthStack = () => (
  <Stack.Navigator screenOptions={{ headerShown: false, cardStyle: { flex: 1 } }}>
    <Stack.Screen name={ERoute.LOGIN} component={LoginScreen} />
  </Stack.Navigator>
);
