/*
 * Builds the tree of providers around a new store, and draws the navigator and the overlays inside
 * it. Its effects tie the app to the device: the status bar, the back button, double presses, the
 * end of the host and the move to the background. The store stands outside the error boundary, so
 * it outlives a failed screen.
 */
import { NavigationContainer } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { Provider } from 'react-redux';
import { ValidationProvider } from '~/components/checks/ValidationProvider';
import { ErrorBoundary } from '~/components/ErrorBoundary';
import { Alert } from '~/components/overlays/Alert';
import { Modal } from '~/components/overlays/Modal';
import { Toast } from '~/components/overlays/Toast';
import { theme } from '~/components/theme';
import { storeDrafts } from '~/core/drafts';
import { offerRestart } from '~/core/offerRestart';
import { createStore } from '~/core/store';
import { watchAppState } from '~/device/appState';
import { watchBackButton } from '~/device/backButton';
import { guardDoublePresses } from '~/device/doublePress';
import { watchHostEnd } from '~/device/hostEnd';
import { getPlatform } from '~/device/launch';
import { setStatusBarColor } from '~/device/statusBar';
import { ConfigProvider } from '~/hooks/config';
import { CorvaneProvider } from '~/kit';
import { RootNavigator } from '~/navigation/RootNavigator';
import { navigationRef } from '~/routing/navigationRef';
import { combineProviders } from './combineProviders';
import { debugPlugin } from './debugPlugin';
import * as models from './models';

/** Made when the app begins to run, since the store then asks the host what the device keeps. */
const createProviders = () =>
  combineProviders([
    [SafeAreaProvider],
    [Provider, { store: createStore(models, import.meta.env.DEV ? [debugPlugin()] : []) }],
    [ErrorBoundary],
    [ValidationProvider],
    [ConfigProvider],
    [NavigationContainer, { ref: navigationRef, documentTitle: { enabled: false } }],
    [CorvaneProvider],
  ]);

/** The root of the app bundle, with which technicians work. */
export default function AppRoot() {
  // The function itself is passed, so React calls it for the first render only. A new Providers at
  // each render would be another component type to React, which would mount the whole app again
  // with an empty store.
  const [Providers] = useState(createProviders);
  useEffect(() => {
    if (getPlatform() === 'android') setStatusBarColor(theme.colors.black);
  }, []);
  useEffect(() => watchBackButton(() => navigationRef.canGoBack() && navigationRef.goBack()), []);
  // What guardDoublePresses returns serves React as the clean-up, as in the effects around it that
  // return what their watcher gives them.
  useEffect(guardDoublePresses, []);
  useEffect(() => watchHostEnd(offerRestart), []);
  useEffect(
    () =>
      watchAppState(state => {
        // The system can end an app in the background without notice, so this is the last
        // dependable moment for the drafts.
        if (state === 'background') storeDrafts();
      }),
    [],
  );
  return (
    <Providers>
      <RootNavigator />
      <Toast />
      <Alert />
      <Modal />
    </Providers>
  );
}
