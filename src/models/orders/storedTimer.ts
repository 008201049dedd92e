import { orThrow } from '~/core/api';
import { GlobalContext } from '~/core/globalContext';
import { store } from '~/core/store';
import { handOverWork } from '~/core/sync/work';
import type { Timer } from './time';
import type { Capture } from './timeCapture';

/** The timer in the form in which a variable of the host keeps it over a restart. */
export type StoredTimer = Timer & { capture?: Capture };

const read = () => GlobalContext.readOrThrow<StoredTimer>('timer');

const isOwn = ({ userId }: Timer) => !userId || userId === store.getState().app.user.Email;

/** The user's own timer. The variable may hold another user's, if that could not be kept aside at the logout. */
export async function readTimer(): Promise<StoredTimer | undefined> {
  const stored = await read();
  return stored && isOwn(stored) ? stored : undefined;
}

/** Rejects if the timer could not be stored, or if another user's timer would be lost. */
export async function storeTimer(timer: StoredTimer): Promise<void> {
  const stored = await read();
  if (stored && !isOwn(stored)) await handOverWork(store.getState().app.user.Email);
  await orThrow(GlobalContext.write('timer', timer));
}

/** Answers whether the user has no stored timer any more. Another user's timer is never removed. */
export async function clearTimer(): Promise<boolean> {
  const stored = await read().catch(() => undefined);
  return stored && !isOwn(stored) ? true : GlobalContext.clear('timer');
}
