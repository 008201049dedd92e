import { Api, whereIn } from '~/core/api';
import { GlobalContext } from '~/core/globalContext';
import { store } from '~/core/store';
import type { MobileStatuses } from '~/schema';

/** The way of an assignment to a new status. */
export interface StatusChange {
  /** The assignment's. */
  id: string;
  status: MobileStatuses;
}

/**
 * A status change writes several records. What it is about to do stands in a variable of the host from before the first
 * of them until the last, so that an app that was killed in between can finish it.
 */
export interface ChangeNote extends StatusChange {
  startedAt: number;
  /** The status records that don't have the new status yet. */
  changing: string[];
}

/** Each user has a note of their own: another one may sign in before its owner does again. */
const getKey = () => `statusChange~${store.getState().app.user.Email}`;

export async function noteChange({ id, status }: StatusChange): Promise<ChangeNote> {
  const { status: statuses, workOrderSchedulingAssignment } = store.getState();
  const ids = [id, ...(workOrderSchedulingAssignment.byId[id]?.TaskIds ?? [])];
  const changing = ids.filter(held => statuses[held]?.MobileStatus !== status);
  const note = { id, status, startedAt: Date.now(), changing };
  await GlobalContext.write(getKey(), note);
  return note;
}

export const forgetChange = () => GlobalContext.clear(getKey());

/** The change within which the app was killed. If nothing of it was stored, it never began, and the note goes. */
export async function findBrokenOffChange(): Promise<ChangeNote | undefined> {
  const note = await GlobalContext.read<ChangeNote>(getKey());
  if (!note) return undefined;
  const found = await Api.get('Status', whereIn('StatusId', note.changing));
  if (!found) return undefined;
  if ([...found.values()].some(({ MobileStatus }) => MobileStatus === note.status)) return note;
  await forgetChange();
  return undefined;
}
