import { changeVariables, GlobalContext } from '../globalContext';
import { store } from '../store';

/** The host's variable with all users whose work has come to this device completely, if only once. */
const variable = 'synced';

const read = async () => (await GlobalContext.read<string[]>(variable)) ?? [];

/** Who has had a complete sync here can work while the next one runs. */
export async function loadSynced(email: string): Promise<void> {
  store.dispatch.app.setSynced((await read()).includes(email));
}

export async function noteSynced(): Promise<void> {
  const { user, isSynced } = store.getState().app;
  if (isSynced || !user.Email) return;
  const email = user.Email;
  store.dispatch.app.setSynced(true);
  await changeVariables(async () => GlobalContext.write(variable, [...(await read()), email]));
}

/** For whoever removes what was downloaded. */
export const forgetSynced = () => GlobalContext.clear(variable);
