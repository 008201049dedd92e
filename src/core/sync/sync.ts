import { getGlobalT, type TextKey } from '~/i18n';
import { BundleManager, duringSession, perSession, SyncManager, SyncType } from '~/platform';
import { poolsWithoutPictures } from '~/schema';
import { isAccountOf, isLeaving } from '../account';
import { forgetRefused, undoSave, untilPieceIsSent, uploadRecords } from '../api';
import { inTime, inTurns, onceMore, oneAtATime } from '../async';
import { dialogs } from '../dialogs';
import { isStorageFull } from '../helpers/errors';
import { askCloud, IntegrationError, isSessionRefused } from '../integration';
import { logFailure } from '../log';
import { PoolMigrator } from '../migrations';
import { isOnline } from '../network';
import { askInTurn, choose } from '../questions';
import { report } from '../report';
import { showFailure } from '../showFailure';
import { store } from '../store';
import { download, downloadRecords } from './download';
import { ESync } from './reload';

/** How many seconds a sync may wait for an answer, and take as a whole. */
interface Timeouts {
  readTimeout?: number;
  syncTimeout?: number;
}

export const Sync = {
  /**
   * Sends what was recorded and downloads what is new. The first part runs at once, so that a press shows the newest orders
   * also while another sync is busy with pictures. Callers share a second part that is still waiting for its turn.
   *
   * Set the flag if the user waits for the sync: then a failure is shown in a dialog instead of a toast, and a missing
   * connection is a failure, too. Otherwise only the mark on the sync button tells that something waits for a connection.
   */
  async full(isWatched = false): Promise<void> {
    if (!(await isOnline())) {
      store.dispatch.appError.setSyncError(true);
      if (isWatched) Sync.showOffline();
      return;
    }
    if (isLeaving()) return run(isWatched, syncLast);
    await run(isWatched, bringOrders);
    const next = waiting();
    next.isWatched ||= isWatched;
    next.end ??= inTurn(() => {
      const { isWatched } = next;
      Object.assign(next, { isWatched: false, end: undefined });
      return run(isWatched, () => syncRest(isWatched));
    });
    return next.end;
  },

  /**
   * Downloads new records, also while a sync is busy with pictures. Their own pictures follow beside the work. For the flag
   * see above.
   */
  async download(isWatched = true): Promise<void> {
    await run(isWatched, downloadRecords);
    void store.dispatch.app.bringPictures();
  },

  upload: () => inTurn(() => run(true, () => SyncManager.startSync(SyncType.UploadOnly))),

  async setSyncTimeout({ readTimeout = 60, syncTimeout = 90 }: Timeouts) {
    await SyncManager.setDefaultSyncReadTimeout(readTimeout);
    await SyncManager.setDefaultSyncTimeout(syncTimeout);
  },

  /** Tells the user that something can't be done without a connection. */
  showOffline: () => tell(true, 'commons:noInternetAlert.title', 'commons:noInternetAlert.subtitle'),

  showError: (title: string, text: string) => dialogs.showModal({ title, showClose: true, children: text }),
};

/**
 * The first part of each sync. Small records go up first: the cloud compares a change of an asset with what the device has
 * downloaded last. Then the orders come down and are shown.
 */
const bringOrders = onceMore(async () => {
  const upload = () => uploadRecords(poolsWithoutPictures, false, downloadRecords);
  const { hasOver } = await upload();
  if (hasOver) {
    // The download has removed orders that are somebody else's now, and the second upload can take long.
    await show(ESync.ORDER);
    // This one brings the cloud's versions.
    await upload();
  }
  await show(ESync.FULL);
});

/** Fills the store again. Nobody sees that during a logout. */
async function show(scope: ESync) {
  if (isLeaving()) return;
  await store.dispatch.app
    .syncAppData(scope)
    .catch(failure => logFailure('Cannot show all orders: ', failure));
}

/** The second part of a sync that is waiting for its turn. */
const waiting = perSession((): { end?: Promise<void>; isWatched: boolean } => ({ isWatched: false }));

const inTurn = inTurns();

/** The second part of each sync. Answers whether the cloud has accepted or refused all records. */
async function syncRest(isWatched: boolean): Promise<boolean> {
  let upload = await uploadRecords(undefined, false, undefined, isWatched);
  if (upload.hasOver) upload = await uploadRecords();
  // While pictures were on their way, the user has gone on recording, and the office has gone on planning.
  while (upload.hasSent) {
    await bringOrders();
    upload = await uploadRecords();
  }
  await checkBundleUpdate(true);
  await PoolMigrator.check(upload);
  await download(SyncType.FullSync);
  await forgetRefused();
  return upload.isAnswered;
}

/** The sync of a logout, which waits neither for other syncs nor for pictures from the cloud. */
async function syncLast(): Promise<boolean> {
  // The user waits for it, and may have no other chance on this device.
  let upload = await uploadRecords(undefined, false, undefined, true);
  // Once a picture was refused, an upload sends no others. The next one does.
  while (upload.hasSent && !upload.isAnswered) upload = await uploadRecords();
  // This fails if there is no connection any more.
  await downloadRecords();
  return upload.isAnswered;
}

/**
 * Runs a part of a sync, stores its result and tells the user if it has failed. If it answers false, some records were not
 * accepted. They are sent again with the next sync, and until then the sync button has a warning mark.
 */
async function run(isWatched: boolean, part: () => Promise<unknown>): Promise<void> {
  const { appError } = store.dispatch;
  try {
    const isComplete = await askCloud(async () => {
      const isOwn = await isAccountOf(store.getState().app.user.Email);
      if (!isOwn) throw new IntegrationError('The host has logged in somebody else.', 401);
      await undoSave();
      return part();
    });
    // A download doesn't tell whether everything was sent.
    if (typeof isComplete === 'boolean') appError.setSyncError(!isComplete);
  } catch (failure) {
    appError.setSyncError(true);
    // After a refused session the user is logged out and has been told why.
    if (isStorageFull(failure)) showFailure(failure);
    else if (!isSessionRefused(failure)) tell(isWatched, 'commons:error', 'appError:SyncError.title');
    throw failure;
  }
}

function tell(isWatched: boolean, title: TextKey, text: TextKey) {
  const t = getGlobalT();
  if (isWatched) Sync.showError(t(title), t(text));
  else report('error', text);
}

/**
 * Downloads app bundles. If there is a new version, this asks the user to restart the app, but doesn't wait for the
 * answer.
 */
export async function checkBundleUpdate(showAlert: boolean): Promise<void> {
  await SyncManager.startSync(SyncType.DownloadBundlesOnly);
  if (!(await BundleManager.getBundleUpdateNotification())) return;

  if (!showAlert) return downloadRecords();
  askRestart();
}

/** How long to wait before the next look whether the user still types, in milliseconds. */
const PAUSE = 1000;

/** The user can't refuse the restart, and it drops what is open. So the question waits until no order is and nobody types. */
const askRestart = oneAtATime(async () => {
  while (await askInTurn(askNow)) await duringSession(new Promise(resolve => setTimeout(resolve, PAUSE)));
});

/** Answers whether it is too early, since the user is typing. */
async function askNow(): Promise<boolean> {
  if (dialogs.isTyping()) return true;
  const t = getGlobalT('commons');
  await choose(t('newBundleAlert.title'), t('newBundleAlert.subtitle'), {
    restart: { text: t('confirm'), type: 'contained', color: 'primary' },
  });
  await store.dispatch.app.restart();
  return false;
}

/** How many seconds a restart waits for the cloud. */
const PATIENCE = 20;

/**
 * Restarts the app, also during a sync: the next start goes on from there. Only the piece that is being sent should arrive
 * before that, or it has to be sent again.
 */
export async function restart(): Promise<void> {
  await inTime(PATIENCE, untilPieceIsSent()).catch(() => undefined);
  await BundleManager.restartCurrentBundle();
}
