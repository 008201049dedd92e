import { StyleSheet, View } from 'react-native';
import { useTranslation } from '~/i18n';
import { Portal } from '~/kit';
import { Spinner } from './Spinner';
import { setTestID, testIds } from './testIds';
import { theme } from './theme';

/** Tells that the app is busy, and keeps fingers from the screen below its header unless told to let them through. */
export function RootLoadingIndicator({ isBarring = true }: { isBarring?: boolean }) {
  const { t } = useTranslation();
  return (
    <Portal>
      <View pointerEvents={isBarring ? 'auto' : 'none'} style={isBarring ? styles.cover : styles.header}>
        <View
          role="progressbar"
          {...setTestID(testIds.root.loading)}
          aria-label={t('commons:loading')}
          style={isBarring && styles.mark}
        >
          <Spinner size={isBarring ? 32 : 18} />
        </View>
      </View>
    </Portal>
  );
}

const styles = StyleSheet.create({
  /** Dialogs stay above it, also those that were open before. */
  cover: { ...StyleSheet.absoluteFill, top: 80, zIndex: -1, alignItems: 'center' },
  /** Beside the header's last button, where it hides nothing that somebody works with. */
  header: { position: 'absolute', top: 23, right: 63 },
  mark: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 45,
    height: 45,
    borderRadius: 23,
    backgroundColor: theme.colors.white,
    boxShadow: '0 2px 6px rgba(0, 0, 0, 0.3)',
  },
});
