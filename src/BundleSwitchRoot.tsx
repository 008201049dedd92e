import { type ComponentType, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { getBundleName } from '~/device/launch';
import { kitTheme } from '~/kit/theme';

const loadMain = () => import('~/main');
const loadApp = () => import('~/app');

// Both are loaded while the host still starts, since the app nearly always follows the start-up bundle. If that fails, the
// root component tries again.
for (const load of [loadMain, loadApp]) load().catch(() => undefined);

/**
 * The root component of the start-up bundle or of the app, whichever the host has started. React's own `lazy` would take
 * 0.3 s each time, even if the module is there already.
 */
export function BundleSwitchRoot() {
  const [Root, setRoot] = useState<ComponentType>();
  useEffect(() => {
    const load = getBundleName() === null ? loadMain : loadApp;
    load().then(({ default: Root }) => setRoot(() => Root));
  }, []);
  return Root ? <Root /> : <View style={styles.empty} />;
}

const styles = StyleSheet.create({ empty: { flex: 1, backgroundColor: kitTheme.colors.grey900 } });
