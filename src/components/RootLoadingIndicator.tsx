import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { Portal } from '~/kit/overlays/Portal';
import { setTestID, testIds } from './testIds';
import { theme } from './theme';

/** Tells that the app is busy, and keeps fingers from the screen below its header. */
export const RootLoadingIndicator = () => (
  <Portal>
    <View style={styles.cover}>
      <View {...setTestID(testIds.root.loading)} style={styles.card}>
        <ActivityIndicator size={32} color={theme.colors.main} />
      </View>
    </View>
  </Portal>
);

const styles = StyleSheet.create({
  /** Dialogs stay above it, also those that were open before. */
  cover: { ...StyleSheet.absoluteFillObject, top: 80, zIndex: -1, alignItems: 'center' },
  card: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 45,
    height: 45,
    borderRadius: 23,
    backgroundColor: theme.colors.white,
    boxShadow: '0 2px 6px rgba(0, 0, 0, 0.3)',
  },
});
