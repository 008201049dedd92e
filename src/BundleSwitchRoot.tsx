import { lazy, Suspense } from 'react';
import { StyleSheet, View } from 'react-native';
import { loadLater } from '~/core/loadLater';
import { getBundleName } from '~/device/launch';
import { kitTheme } from '~/kit/theme';

// After an update the app restarts without this bundle. The next start needs it, perhaps without a connection.
const MainBundleRoot = lazy(loadLater(() => import('~/main')));
const AppRoot = lazy(() => import('~/app'));

/** The root component of the start-up bundle or of the app, whichever the host has started. */
export const BundleSwitchRoot = () => (
  <Suspense fallback={<View style={styles.empty} />}>
    {getBundleName() === null ? <MainBundleRoot /> : <AppRoot />}
  </Suspense>
);

const styles = StyleSheet.create({ empty: { flex: 1, backgroundColor: kitTheme.colors.grey900 } });
