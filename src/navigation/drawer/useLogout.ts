import { useConfig } from '~/components/config';
import { Alert } from '~/components/overlays/Alert';
import { GlobalContext } from '~/core/globalContext';
import { isOnline } from '~/core/network';
import { store } from '~/core/store';

/** Signs the user out, after a question where something may not have reached the cloud. */
export function useLogout() {
  const { purgeConfig } = useConfig();

  async function logOut() {
    try {
      await store.dispatch.app.logoutUser(await isOnline());
      await purgeConfig();
    } catch {
      // The sync has told the user, who stays signed in.
    }
  }
  return async () => {
    const queued = await GlobalContext.read<unknown[]>('WorkOrders');
    if ((await isOnline()) && !queued?.length) return logOut();
    Alert.show({ subtitle: 'commons:syncAlert', onAccept: logOut });
  };
}
