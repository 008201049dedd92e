import { Alert } from '~/components/overlays/Alert';
import { GlobalContext } from '~/core/globalContext';
import { isOnline } from '~/core/network';
import { store } from '~/core/store';

/** Logs the user out. If some work may not have reached the cloud, it asks first. */
export async function logOut() {
  const queued = await GlobalContext.read<unknown[]>('WorkOrders');
  if ((await isOnline()) && !queued?.length) return logOutNow();
  Alert.show({ subtitle: 'commons:syncAlert', onAccept: logOutNow });
}

async function logOutNow() {
  try {
    await store.dispatch.app.logoutUser((await isOnline()) && 'ifPossible');
  } catch {
    // The sync has told the user about its failure. The user stays logged in.
  }
}
