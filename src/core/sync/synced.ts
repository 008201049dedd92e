import { changeVariables, GlobalContext } from '../globalContext';
import { store } from '../store';

/** The host's variable with the users whose records are complete on this device, but for pictures that are on their way. */
const variable = 'synced';

const read = async () => (await GlobalContext.read<string[]>(variable)) ?? [];

/** After a first complete sync the user can work while the next one runs. */
export async function loadSynced(email: string): Promise<void> {
  store.dispatch.app.setSynced((await read()).includes(email));
}

export async function noteSynced(isSynced = true, email = store.getState().app.user.Email): Promise<void> {
  if (isSynced === store.getState().app.isSynced || !email) return;
  store.dispatch.app.setSynced(isSynced);
  await changeVariables(async () => {
    const others = (await read()).filter(other => other !== email);
    await GlobalContext.write(variable, isSynced ? [...others, email] : others);
  });
}

/** Call this after the downloads were removed. */
export const forgetSynced = () => GlobalContext.clear(variable);

/** Whether the pool is only empty because its records are still to be downloaded. Then the store keeps what it has. */
export const isOnItsWay = (found: Map<string, unknown>) => !found.size && !store.getState().app.isSynced;
