import type { Change } from '~/core/api';
import { GlobalContext } from '~/core/globalContext';
import { store } from '~/core/store';
import { handOverWork } from '~/core/sync/work';
import { readStamps } from './cloudStamps';
import type { Timer } from './time';

const read = () => GlobalContext.readOrThrow<Timer>('timer');

const isOwn = ({ userId }: Timer) => !userId || userId === store.getState().app.user.Email;

/** The user's own timer. The variable may hold another user's, if that could not be kept aside at the logout. */
export async function readTimer(): Promise<Timer | undefined> {
  const stored = await read();
  if (!stored || !isOwn(stored)) return undefined;
  const { wosaId, statusAt } = stored;
  return statusAt ? { ...stored, statusAt: (await readStamps())(wosaId, statusAt) } : stored;
}

/**
 * The change with which a save begins a timer, or ends it if there is none. The store follows. Another user's timer is
 * never lost.
 */
export async function timerChangeOf(timer?: Timer): Promise<Change> {
  const stored = await read();
  if (timer && stored && !isOwn(stored)) await handOverWork(store.getState().app.user.Email);
  return {
    place: { key: 'timer' },
    apply: held => (held && !isOwn(held as Timer) ? held : timer),
    show: () => store.dispatch.time.setTime(timer ?? {}),
  };
}
