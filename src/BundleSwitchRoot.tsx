import { lazy, Suspense } from 'react';
import { StyleSheet, View } from 'react-native';
import { getBundleName } from '~/device/launch';
import { kitTheme } from '~/kit/theme';

const MainBundleRoot = lazy(() => import('~/main'));
const AppRoot = lazy(() => import('~/app'));

/** The root of what the host started: the start-up bundle or the app. Only that one's modules are loaded. */
export const BundleSwitchRoot = () => (
  <Suspense fallback={<View style={styles.empty} />}>
    {getBundleName() === null ? <MainBundleRoot /> : <AppRoot />}
  </Suspense>
);

const styles = StyleSheet.create({ empty: { flex: 1, backgroundColor: kitTheme.colors.grey900 } });
