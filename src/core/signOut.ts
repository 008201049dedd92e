import { getGlobalT } from '~/i18n';
import { perSession } from '~/platform';
import { dialogs } from './dialogs';
import { logFailure } from './log';
import { store } from './store';

const session = perSession(() => ({ isRefused: false }));

/**
 * Logs the user out because the cloud refuses the session or the login. The user is shown the cloud's reason, if it has
 * given one.
 */
export function signOut(reason?: string): void {
  if (session().isRefused || !store.getState().app.user.Email) return;
  session().isRefused = true;
  const t = getGlobalT();
  const children = reason || t('appError:AuthenticationError.title');
  const tell = () => dialogs.showModal({ title: t('commons:error'), showClose: true, children });
  store.dispatch.app
    .logoutUser(false)
    .catch(failure => logFailure('Cannot log out: ', failure))
    // The logout drops what was shown before.
    .then(tell);
}
