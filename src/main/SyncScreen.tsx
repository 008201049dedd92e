import { useCallback, useEffect, useState } from 'react';
import { AuthLayout } from '~/components/AuthLayout';
import { setTestID, testIds } from '~/components/testIds';
import { showFailure } from '~/core/showFailure';
import { useTranslation } from '~/i18n';
import { Button } from '~/kit';
import { BundleManager, SyncManager, SyncType } from '~/platform';
import { startInitialBundle } from './startInitialBundle';

/** Where the start ends when something failed: the app starts as soon as it can. */
export function SyncScreen({ route }: { route: { params?: object } }) {
  const { t } = useTranslation('screens:Sync');
  const [isBusy, setBusy] = useState(false);

  const run = useCallback(async (step: () => Promise<unknown>) => {
    setBusy(true);
    await step().catch(showFailure);
    setBusy(false);
  }, []);

  // Who has just heard that there is no app to start doesn't need to hear it again.
  const { isTold = false } = { ...route.params };
  useEffect(() => {
    if (isTold) return;
    run(async () => {
      if (await SyncManager.isInitialSyncSuccessful()) await startApp();
    });
  }, [isTold, run]);

  const sync = async () => {
    await SyncManager.startSync(SyncType.DownloadBundlesOnly);
    await startApp();
  };
  return (
    <AuthLayout {...setTestID(testIds.synchronize.screen)}>
      <Button
        {...setTestID(testIds.synchronize.submit)}
        type="contained"
        loading={isBusy}
        onPress={() => run(sync)}
      >
        {t('sync')}
      </Button>
    </AuthLayout>
  );
}

const startApp = async () => startInitialBundle(await BundleManager.listMainMenuBundles());
