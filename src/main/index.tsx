import '~/i18n';
import { NavigationContainer } from '@react-navigation/native';
import { createStackNavigator } from '@react-navigation/stack';
import { useEffect } from 'react';
import { combineProviders } from '~/app/combineProviders';
import { ErrorBoundary } from '~/components/ErrorBoundary';
import { Alert } from '~/components/overlays/Alert';
import { Modal } from '~/components/overlays/Modal';
import { closeSplash } from '~/device/splash';
import { CorvaneProvider } from '~/kit';
import { ERoute } from '~/schema';
import { LoadingAuth } from './LoadingAuth';
import { SyncScreen } from './SyncScreen';

const Providers = combineProviders([
  [ErrorBoundary],
  [NavigationContainer, { documentTitle: { enabled: false } }],
  [CorvaneProvider],
]);

const Stack = createStackNavigator();

/** The root of the start-up bundle, which downloads the app and starts it. */
export default function MainBundleRoot() {
  useEffect(closeSplash, []);
  return (
    <Providers>
      <Stack.Navigator screenOptions={{ headerShown: false, cardStyle: { flex: 1 } }}>
        <Stack.Screen name={ERoute.LOADING_AUTH} component={LoadingAuth} />
        <Stack.Screen name={ERoute.SYNC} component={SyncScreen} />
      </Stack.Navigator>
      <Alert />
      <Modal />
    </Providers>
  );
}
