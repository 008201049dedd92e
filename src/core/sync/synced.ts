import { changeVariables, GlobalContext } from '../globalContext';
import { store } from '../store';

/**
 * The host's variable with the users whose records are complete on this device, but for pictures that are on their way. Each
 * has the time at which the last download ended.
 */
const variable = 'synced';

const read = async () => (await GlobalContext.read<Record<string, number>>(variable)) ?? {};

/** After a first complete sync the user can work while the next one runs. */
export async function loadSynced(email: string): Promise<void> {
  const { [email]: date } = await read();
  store.dispatch.app.setSynced(date !== undefined);
  if (date !== undefined) store.dispatch.app.setSyncDate(date);
}

/** Call this when a download has brought all records, or before they are removed. */
export async function noteSynced(isSynced = true, email = store.getState().app.user.Email): Promise<void> {
  if (!email) return;
  const date = Date.now();
  store.dispatch.app.setSynced(isSynced);
  if (isSynced) store.dispatch.app.setSyncDate(date);
  await changeVariables(async () => {
    const { [email]: _, ...others } = await read();
    await GlobalContext.write(variable, isSynced ? { ...others, [email]: date } : others);
  });
}

/** Call this after the downloads were removed. */
export const forgetSynced = () => GlobalContext.clear(variable);

/** Whether the pool is only empty because its records are still to be downloaded. Then the store keeps what it has. */
export const isOnItsWay = (found: Map<string, unknown>) => !found.size && !store.getState().app.isSynced;
