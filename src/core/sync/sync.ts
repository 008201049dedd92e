import { getGlobalT } from '~/i18n';
import { BundleManager, SyncManager, SyncType } from '~/platform';
import { uploadRecords } from '../api';
import { inTurns } from '../async';
import { dialogs } from '../dialogs';
import { isAuthenticationError } from '../helpers/errors';
import { rethrow } from '../integration';
import { logFailure } from '../log';
import { PoolMigrator } from '../migrations';
import { isOnline } from '../network';
import { store } from '../store';

/** How long a sync may wait for the cloud, and take as a whole; in seconds. */
interface Timeouts {
  readTimeout?: number;
  syncTimeout?: number;
}

export const Sync = {
  /** Sends what was recorded and fetches what is new. Offline it only says so. */
  async full(): Promise<void> {
    if (!(await isOnline())) {
      store.dispatch.appError.setSyncError(true);
      const t = getGlobalT();
      Sync.showError(t('commons:noInternetAlert.title'), t('commons:noInternetAlert.subtitle'));
      return;
    }
    await run(async () => {
      const upload = await uploadRecords();
      await checkBundleUpdate(true);
      await PoolMigrator.check(upload);
      await SyncManager.startSync(SyncType.FullSync);
      return upload.worked;
    });
  },

  download: () => run(() => SyncManager.startSync(SyncType.DownloadOnly)),

  upload: () => run(() => SyncManager.startSync(SyncType.UploadOnly)),

  async setSyncTimeout({ readTimeout = 60, syncTimeout = 90 }: Timeouts) {
    await SyncManager.setDefaultSyncReadTimeout(readTimeout);
    await SyncManager.setDefaultSyncTimeout(syncTimeout);
  },

  showError: (title: string, text: string) => dialogs.showModal({ title, showClose: true, children: text }),
};

/** Fetches app bundles and, when a newer one waits, asks the user to restart with it. Doesn't wait for the answer. */
export async function checkBundleUpdate(showAlert: boolean): Promise<void> {
  await SyncManager.startSync(SyncType.DownloadBundlesOnly);
  if (!(await BundleManager.getBundleUpdateNotification())) return;

  if (!showAlert) return SyncManager.startSync(SyncType.DownloadBusinessObjectsOnly);

  const t = getGlobalT();
  dialogs.showAlert(
    t('commons:newBundleAlert.title'),
    t('commons:newBundleAlert.subtitle'),
    [{ text: t('commons:confirm'), type: 'contained', color: 'primary', onPress: restart }],
    false,
  );
}

/** A restart waits for its turn, so that it interrupts no sync. */
const restart = () =>
  inTurn(BundleManager.restartCurrentBundle).catch(cause => logFailure('Cannot restart the app: ', cause));

const inTurn = inTurns();

/**
 * Runs a sync when those before it have ended, notes how it went and tells the user of a failure. A sync that answers
 * false left something unsent: it goes up with the next one, and until then the sync button keeps its warning mark.
 */
const run = (sync: () => Promise<unknown>) =>
  inTurn(async () => {
    const { app, appError } = store.dispatch;
    try {
      const isComplete = await sync();
      app.setSyncDate();
      appError.setSyncError(isComplete === false);
    } catch (failure) {
      appError.setSyncError(true);
      const reason = isAuthenticationError(failure) ? 'AuthenticationError' : 'SyncError';
      const t = getGlobalT();
      Sync.showError(t('commons:error'), t(`appError:${reason}.title`));
      rethrow(failure);
    }
  });
