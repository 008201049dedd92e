import { isSameInput } from '~/headless/forms/isSameInput';
import { entries } from '~/schema/join';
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

/** A version of the assignment of which the lead has heard, and what the form shows of it. */
export interface Known {
  held: Plan;
  shown: Plan;
}

interface Versions {
  /** What the lead wants. */
  given: Plan;
  /** The assignment as it is now. */
  held: Plan;
  /** The first one is the assignment with which the form was opened. */
  known: Known[];
  /** An assignment has only one task. */
  isSingle?: boolean;
}

const people = ({ userId, additionalUserIds }: Plan) => ({ userId, additionalUserIds });
const period = ({ startDate, endDate }: Plan) => ({ startDate, endDate });
const tasks = ({ taskIds }: Plan) => ({ taskIds });

/** A part of the plan as the lead has seen it last, as it was entered, and as it is now. */
function compare<Part>(pick: (plan: Plan) => Part, { given, held, known }: Versions) {
  const { shown = held } = known.find(one => isSameInput(pick(one.held), pick(held))) ?? known[0] ?? {};
  return { seen: pick(shown), given: pick(given), held: pick(held) };
}

const takeChanged = <Part>({ seen, given, held }: { seen: Part; given: Part; held: Part }) =>
  isSameInput(given, seen) ? held : given;

/** The present plan with what the lead has changed about it. Others may have changed the rest while the form was open. */
export function joinPlans(versions: Versions): Plan {
  const { seen, given, held } = compare(tasks, versions);
  const join = entries();
  return {
    ...takeChanged(compare(people, versions)),
    ...takeChanged(compare(period, versions)),
    taskIds: versions.isSingle
      ? takeChanged({ seen, given, held }).taskIds
      : (join({ seen: seen.taskIds, given: given.taskIds, held: held.taskIds }, {}) as string[]),
  };
}

/** What the lead knows after hearing of the people whom somebody else has chosen. The form still shows the rest as before. */
export const tellPeople = ({ given, held, known }: Versions): Known => ({
  held,
  shown: { ...(known[0]?.shown ?? given), ...people(held) },
});

/** Whether somebody else has chosen other people than the lead, who hasn't heard of that yet. */
export function isTeamContested(versions: Versions): boolean {
  const { seen, given, held } = compare(people, versions);
  return [seen, given].every(team => !isSameInput(team, held)) && !isSameInput(given, seen);
}
