import { getGlobalT, type TextKey } from '~/i18n';
import { BundleManager, perSession, SyncManager, SyncType } from '~/platform';
import { isAccountOf } from '../account';
import { uploadRecords } from '../api';
import { inTurns, oneAtATime } from '../async';
import { dialogs } from '../dialogs';
import { askCloud, IntegrationError, isSessionRefused } from '../integration';
import { logFailure } from '../log';
import { PoolMigrator } from '../migrations';
import { isOnline } from '../network';
import { report } from '../report';
import { store } from '../store';
import { noteSynced } from './synced';

/** How long a sync may wait for the cloud, and take as a whole; in seconds. */
interface Timeouts {
  readTimeout?: number;
  syncTimeout?: number;
}

export const Sync = {
  /**
   * Sends what was recorded and fetches what is new. Offline it only says so. Who asks while a sync waits for its turn
   * shares its run. Set the flag when the user waits for it: then a failure shows in a dialog, else in passing.
   */
  async full(isWatched = false): Promise<void> {
    if (!(await isOnline())) {
      store.dispatch.appError.setSyncError(true);
      return tell(isWatched, 'commons:noInternetAlert.title', 'commons:noInternetAlert.subtitle');
    }
    const next = waiting();
    next.isWatched ||= isWatched;
    next.end ??= inTurn(() => {
      const { isWatched } = next;
      Object.assign(next, { isWatched: false, end: undefined });
      return run(isWatched, syncAll);
    });
    return next.end;
  },

  download: () => inTurn(() => run(true, () => SyncManager.startSync(SyncType.DownloadOnly))),

  upload: () => inTurn(() => run(true, () => SyncManager.startSync(SyncType.UploadOnly))),

  async setSyncTimeout({ readTimeout = 60, syncTimeout = 90 }: Timeouts) {
    await SyncManager.setDefaultSyncReadTimeout(readTimeout);
    await SyncManager.setDefaultSyncTimeout(syncTimeout);
  },

  showError: (title: string, text: string) => dialogs.showModal({ title, showClose: true, children: text }),
};

/** The sync that waits for its turn. */
const waiting = perSession((): { end?: Promise<void>; isWatched: boolean } => ({ isWatched: false }));

const inTurn = inTurns();

/** Answers whether all that was to be sent is in the cloud. */
async function syncAll(): Promise<boolean> {
  const upload = await uploadRecords();
  await checkBundleUpdate(true);
  await PoolMigrator.check(upload);
  await SyncManager.startSync(SyncType.FullSync);
  await noteSynced();
  return upload.worked;
}

/**
 * Runs a sync, notes how it went and tells the user of a failure. A sync that answers false left something unsent: it
 * goes up with the next one, and until then the sync button keeps its warning mark.
 */
async function run(isWatched: boolean, sync: () => Promise<unknown>): Promise<void> {
  const { app, appError } = store.dispatch;
  try {
    const isComplete = await askCloud(async () => {
      const isOwn = await isAccountOf(store.getState().app.user.Email);
      if (!isOwn) throw new IntegrationError('The host has logged in somebody else.', 401);
      return sync();
    });
    app.setSyncDate();
    appError.setSyncError(isComplete === false);
  } catch (failure) {
    appError.setSyncError(true);
    // Who is signed out has been told why.
    if (!isSessionRefused(failure)) tell(isWatched, 'commons:error', 'appError:SyncError.title');
    throw failure;
  }
}

function tell(isWatched: boolean, title: TextKey, text: TextKey) {
  const t = getGlobalT();
  if (isWatched) Sync.showError(t(title), t(text));
  else report('error', text);
}

/** Fetches app bundles and, when a newer one waits, asks the user to restart with it. Doesn't wait for the answer. */
export async function checkBundleUpdate(showAlert: boolean): Promise<void> {
  await SyncManager.startSync(SyncType.DownloadBundlesOnly);
  if (!(await BundleManager.getBundleUpdateNotification())) return;

  if (!showAlert) return SyncManager.startSync(SyncType.DownloadBusinessObjectsOnly);
  askRestart();
}

/** The question can't be refused, so it waits until the user is back in the lists. */
const askRestart = oneAtATime(async () => {
  await dialogs.untilInLists();
  const t = getGlobalT();
  dialogs.showAlert(
    t('commons:newBundleAlert.title'),
    t('commons:newBundleAlert.subtitle'),
    [
      {
        text: t('commons:confirm'),
        type: 'contained',
        color: 'primary',
        onPress: () =>
          store.dispatch.app.restart().catch(cause => logFailure('Cannot restart the app: ', cause)),
      },
    ],
    false,
  );
});

/** Waits for its turn, so that it interrupts no sync. */
export const restart = () => inTurn(BundleManager.restartCurrentBundle);
