import { StyleSheet, View } from 'react-native';
import { Text } from '~/components';
import { AuthLayout } from '~/components/AuthLayout';
import { Spinner } from '~/components/Spinner';
import { afterMoment } from '~/headless/afterMoment';
import { useTranslation } from '~/i18n';

export type Phase = 'authentication' | 'checkUpdate' | 'updating' | 'starting';

/** Tells what the start-up does at the moment. */
export function LoadingAuth({ phase }: { phase: Phase }) {
  const { t } = useTranslation('screens:LoadingAuth');
  return (
    <AuthLayout>
      <View style={styles.progress}>
        <Text type="h5" color="main" align="center" style={styles.phase}>
          {t(phase)}
        </Text>
        <Spinner />
      </View>
    </AuthLayout>
  );
}

const styles = StyleSheet.create({
  /** Takes no room, so that the logo stays where the splash screen has shown it. */
  progress: { height: 0 },
  /** Appears with the spinner. */
  phase: { marginBottom: 8, opacity: 0, ...afterMoment({ opacity: 1 }) },
});
