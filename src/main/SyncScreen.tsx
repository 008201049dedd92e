import { useEffect, useState } from 'react';
import { AuthButton, AuthLayout } from '~/components/AuthLayout';
import { setTestID, testIds } from '~/components/testIds';
import { showFailure } from '~/core/showFailure';
import { useTranslation } from '~/i18n';
import { BundleManager, SyncManager, SyncType } from '~/platform';
import { startInitialBundle } from './startInitialBundle';

/** Shown if the start has failed. Lets the user download the app and start it. */
export function SyncScreen({ isTold }: { isTold: boolean }) {
  const { t } = useTranslation('screens:Sync');
  const [isBusy, setBusy] = useState(false);

  async function run(step: () => Promise<unknown>) {
    setBusy(true);
    await step().catch(showFailure);
    setBusy(false);
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the screen opens
  useEffect(() => {
    // `isTold` means that the user has already seen why the app couldn't start.
    if (!isTold) run(resume);
  }, []);
  return (
    <AuthLayout {...setTestID(testIds.synchronize.screen)}>
      <AuthButton
        {...setTestID(testIds.synchronize.submit)}
        label={t('sync')}
        loading={isBusy}
        onPress={() => run(syncAndStart)}
      />
    </AuthLayout>
  );
}

const startApp = async () => startInitialBundle(await BundleManager.listMainMenuBundles());

async function resume() {
  if (await SyncManager.isInitialSyncSuccessful()) await startApp();
}

async function syncAndStart() {
  await SyncManager.startSync(SyncType.DownloadBundlesOnly);
  await startApp();
}
