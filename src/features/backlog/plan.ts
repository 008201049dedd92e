import { distinct } from '~/core/helpers/lists';
import { isSameInput } from '~/headless/forms/isSameInput';
import { entries, fields, whole } from '~/schema/join';
import { startOfMinute } from '../times/rules/moments';
import type { BacklogAssignment } from './answers';

/** Who does which tasks of an order, and when. */
export interface Plan {
  /** The first one leads the team. */
  userId: string[];
  additionalUserIds: string[];
  taskIds: string[];
  startDate: number;
  endDate: number;
}

export const toPlan = (assignment: BacklogAssignment): Plan => ({
  userId: assignment.UserId ? [assignment.UserId] : [],
  additionalUserIds: assignment.AdditionalUserIds ?? [],
  taskIds: assignment.TaskIds ?? [],
  startDate: assignment.StartDate ?? 0,
  endDate: assignment.EndDate ?? 0,
});

/** The plan as its form shows it: without seconds. */
export const toShown = (plan: Plan): Plan => ({
  ...plan,
  startDate: startOfMinute(plan.startDate),
  endDate: startOfMinute(plan.endDate),
});

/** A version of the assignment that the form was opened with or has sent, and what the form showed then. */
export interface Known {
  held: Plan;
  shown: Plan;
}

interface PlanVersions {
  /** What the lead wants. */
  given: Plan;
  /** The assignment as it is now. */
  held: Plan;
  /** The first one is the assignment with which the form was opened. */
  known: Known[];
  /** An assignment has only one task. */
  isSingle?: boolean;
}

/** In milliseconds. */
const lengthOf = ({ startDate, endDate }: Plan) => endDate - startDate;

/** The present plan with what the lead has changed about it. Others may have changed the rest while the form was open. */
export function joinPlans({ given, held, known, isSingle }: PlanVersions): Plan {
  const findSeen = (name: keyof Plan) => {
    const version = known.find(one => isSameInput(one.held[name], held[name])) ?? known[0];
    return (version?.shown ?? held)[name];
  };
  const names = Object.keys(held) as (keyof Plan)[];
  const seen = Object.fromEntries(names.map(name => [name, findSeen(name)])) as unknown as Plan;
  const join = fields({ additionalUserIds: entries(), taskIds: isSingle ? whole : entries() });
  // Somebody else may have made one of the co-workers the leader. If another one leads now, they are a co-worker again.
  const promoted = held.userId.filter(email => given.additionalUserIds.includes(email));
  const present = { ...held, additionalUserIds: distinct([...held.additionalUserIds, ...promoted]) };
  const joined = join({ seen, given, held: present }, {}) as Plan;
  joined.additionalUserIds = joined.additionalUserIds.filter(email => !joined.userId.includes(email));
  // Each lead may have taken out the tasks that the other one has left.
  if (!joined.taskIds.length) joined.taskIds = given.taskIds;

  // Of two leads one can make the work longer while the other moves it.
  const isLengthKept = lengthOf(given) === lengthOf(seen);
  const shown = toShown(held);
  const end = startOfMinute(joined.startDate) + lengthOf(isLengthKept ? shown : given);
  // An end that shows as before keeps its seconds.
  joined.endDate = end === shown.endDate ? held.endDate : end;
  return joined;
}
