import { Alert } from '~/components/overlays/Alert';
import { GlobalContext } from '~/core/globalContext';
import { isOnline } from '~/core/network';
import { store } from '~/core/store';

/** Signs the user out, after a question where something may not have reached the cloud. */
export async function logOut() {
  const queued = await GlobalContext.read<unknown[]>('WorkOrders');
  if ((await isOnline()) && !queued?.length) return endSession();
  Alert.show({ subtitle: 'commons:syncAlert', onAccept: endSession });
}

async function endSession() {
  try {
    await store.dispatch.app.logoutUser(await isOnline());
  } catch {
    // The sync has told the user, who stays signed in.
  }
}
