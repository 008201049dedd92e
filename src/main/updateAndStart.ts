import { inTime } from '~/core/async';
import { BundleManager, SyncManager, SyncType } from '~/platform';
import type { Phase } from './LoadingAuth';
import { startInitialBundle } from './startInitialBundle';

/** Updates the app and starts it. Answers false if the user has been told why it can't start. */
export async function updateAndStart(enter: (phase: Phase) => void): Promise<boolean> {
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
