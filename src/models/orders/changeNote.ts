import { Api, whereIn } from '~/core/api';
import { GlobalContext } from '~/core/globalContext';
import { store } from '~/core/store';
import type { MobileStatuses } from '~/schema';

/** The change of an assignment to a new status. */
export interface StatusChange {
  /** The id of the assignment. */
  id: string;
  status: MobileStatuses;
}

/**
 * A status change writes several records. While it does, a variable of the host describes the change, so that it can be
 * finished if the app is closed in between.
 */
export interface ChangeNote extends StatusChange {
  startedAt: number;
  /** The ids of the status records that don't have the new status yet. */
  changing: string[];
}

/** Each user has a variable of their own, since another user may log in next. */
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

/** The status change during which the app was closed. If none of its records was stored, the note is removed. */
export async function findBrokenOffChange(): Promise<ChangeNote | undefined> {
  const note = await GlobalContext.read<ChangeNote>(getKey());
  if (!note) return undefined;
  const found = await Api.get('Status', whereIn('StatusId', note.changing));
  if (!found) return undefined;
  if ([...found.values()].some(({ MobileStatus }) => MobileStatus === note.status)) return note;
  await forgetChange();
  return undefined;
}
