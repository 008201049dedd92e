import { orThrow } from '~/core/api';
import { GlobalContext } from '~/core/globalContext';
import { store } from '~/core/store';
import { handOverWork } from '~/core/sync/work';
import type { Timer } from './time';
import type { Capture } from './timeCapture';

/** The timer as the host's variable keeps it over a restart. */
export type StoredTimer = Timer & { capture?: Capture };

const read = () => GlobalContext.readOrThrow<StoredTimer>('timer');

const isOwn = ({ userId }: Timer) => !userId || userId === store.getState().app.user.Email;

/** The user's own timer. One of somebody else stays there when it couldn't be put aside at their logout. */
export async function readTimer(): Promise<StoredTimer | undefined> {
  const stored = await read();
  return stored && isOwn(stored) ? stored : undefined;
}

/** Rejects when it wasn't stored, also where it would take the place of somebody else's. */
export async function storeTimer(timer: StoredTimer): Promise<void> {
  const stored = await read();
  if (stored && !isOwn(stored)) await handOverWork(store.getState().app.user.Email);
  await orThrow(GlobalContext.write('timer', timer));
}

/** Answers whether the user has none any more. Somebody else's is only its owner's to end. */
export async function clearTimer(): Promise<boolean> {
  const stored = await read().catch(() => undefined);
  return stored && !isOwn(stored) ? true : GlobalContext.clear('timer');
}
