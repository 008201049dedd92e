import { changeVariables, GlobalContext } from '../globalContext';
import { store } from '../store';

/** The host's variable with the users who have ever had a complete sync on this device. */
const variable = 'synced';

const read = async () => (await GlobalContext.read<string[]>(variable)) ?? [];

/** After a first complete sync the user can work while the next one runs. */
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

/** Call this after the downloads were removed. */
export const forgetSynced = () => GlobalContext.clear(variable);
