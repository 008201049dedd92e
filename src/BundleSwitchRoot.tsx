import { lazy, Suspense } from 'react';
import { StyleSheet, View } from 'react-native';
import { getBundleName } from '~/device/launch';
import { kitTheme } from '~/kit/theme';

const MainBundleRoot = lazy(() => import('~/main'));
const AppRoot = lazy(() => import('~/app'));

/** The root component of the start-up bundle or of the app, whichever the host has started. */
export const BundleSwitchRoot = () => (
  <Suspense fallback={<View style={styles.empty} />}>
    {getBundleName() === null ? <MainBundleRoot /> : <AppRoot />}
  </Suspense>
);

const styles = StyleSheet.create({ empty: { flex: 1, backgroundColor: kitTheme.colors.grey900 } });
