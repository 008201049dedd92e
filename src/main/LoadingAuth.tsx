import { StackActions, useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '~/components';
import { AuthLayout } from '~/components/AuthLayout';
import { Spinner } from '~/components/Spinner';
import { inTime } from '~/core/async';
import { afterMoment } from '~/headless/afterMoment';
import { useTranslation } from '~/i18n';
import { BundleManager, SyncManager, SyncType } from '~/platform';
import { ERoute } from '~/schema';
import { startInitialBundle } from './startInitialBundle';

type Phase = 'authentication' | 'checkUpdate' | 'updating' | 'starting';

/** Updates the app and starts it. If that fails, the next screen lets the user try again. */
export function LoadingAuth() {
  const { t } = useTranslation('screens:LoadingAuth');
  const navigation = useNavigation();
  const [phase, setPhase] = useState<Phase>('authentication');

  useEffect(() => {
    const giveUp = (isTold: boolean) => navigation.dispatch(StackActions.replace(ERoute.SYNC, { isTold }));
    updateAndStart(setPhase).then(
      isStarted => isStarted || giveUp(true),
      () => giveUp(false),
    );
  }, [navigation]);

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

async function updateAndStart(enter: (phase: Phase) => void): Promise<boolean> {
  const isOnline = await SyncManager.isNetworkAvailable();
  let bundles = await BundleManager.listMainMenuBundles();
  if (isOnline) {
    enter('checkUpdate');
    const update = SyncManager.startSync(SyncType.DownloadBundlesOnly);
    // If there is an app on the device, it starts soon. Its own sync downloads the rest of the update.
    await (bundles.length ? inTime(2, update).catch(() => undefined) : inTime(20, update));
    if ((await BundleManager.getBundleUpdateNotification()) || !bundles.length) {
      enter('updating');
      bundles = await BundleManager.listMainMenuBundles();
    }
  }
  enter('starting');
  return startInitialBundle(bundles);
}

const styles = StyleSheet.create({
  /** Takes no room, so that the logo stays where the splash screen has shown it. */
  progress: { height: 0 },
  /** Appears with the spinner. Most starts are so quick that a text would only flash. */
  phase: { marginBottom: 8, opacity: 0, ...afterMoment({ opacity: 1 }) },
});
