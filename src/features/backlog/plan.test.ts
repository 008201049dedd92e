/*
 * Checks how `joinPlans` merges what a lead has set in a form with an assignment that others have
 * changed meanwhile. The tests build the version that the form was opened with, the input and the
 * present assignment, and compare the joined plan. The later ones are about seconds, which the
 * form doesn't show and an edit mustn't lose.
 */
import { expect, test } from 'vitest';
import { AssessmentType } from '~/schema';
import { getStartValues, toAssignment } from './Editor/assignmentValues';
import { joinPlans, type Plan, toPlan, toShown } from './plan';

const at = (day: number, hour: number) => new Date(2026, 4, day, hour).getTime();
const opened: Plan = {
  userId: ['ada'],
  additionalUserIds: ['bob'],
  taskIds: ['1', '2'],
  startDate: at(5, 8),
  endDate: at(5, 10),
};
const toCarl = { userId: ['carl'] };
/**
 * The co-worker becomes the lead here. When the input names eve as lead, the join puts bob back
 * among the co-workers; otherwise he would drop out of the team.
 */
const toBob = { userId: ['bob'], additionalUserIds: [] };
/**
 * Two hours long, as `opened` is. An input that makes the work four hours long therefore ends at
 * 13 on day 7: the new start at 9 plus the length from the input.
 */
const moved = { startDate: at(7, 9), endDate: at(7, 11) };

test.each<[string, Partial<Plan>, Partial<Plan>, Partial<Plan>]>([
  ['another leader, who also leads here', { userId: ['dan'] }, toCarl, { userId: ['dan'] }],
  [
    'another leader, who becomes a co-worker here',
    { additionalUserIds: ['bob', 'carl', 'eve'] },
    toCarl,
    { ...toCarl, additionalUserIds: ['bob', 'eve'] },
  ],
  ['a co-worker as leader, while another one leads here', { userId: ['eve'] }, toBob, { userId: ['eve'] }],
  [
    'another start, while the work is to take longer',
    { endDate: at(5, 12) },
    moved,
    { ...moved, endDate: at(7, 13) },
  ],
  [
    'another time and task, while a task is added here',
    { taskIds: ['1', '2', '3'], endDate: at(5, 11) },
    { taskIds: ['1', '2', '4'], ...moved, endDate: at(7, 12) },
    { taskIds: ['1', '2', '3', '4'], ...moved, endDate: at(7, 12) },
  ],
  [
    'a further task, while the work is moved here',
    moved,
    { taskIds: ['1', '2', '4'], endDate: at(5, 11) },
    { taskIds: ['1', '2', '4'], ...moved, endDate: at(7, 12) },
  ],
  [
    'only the task that is taken out here',
    { taskIds: ['1'], endDate: at(5, 9) },
    { taskIds: ['2'], endDate: at(5, 9) },
    { taskIds: ['1'], endDate: at(5, 9) },
  ],
])('somebody else has chosen %s', (_, changes, others, joined) => {
  // In the last case each side has taken out the task that the other one kept. That would leave
  // none, so the tasks of the input count.
  const known = [{ held: opened, shown: opened }];
  const versions = { given: { ...opened, ...changes }, held: { ...opened, ...others }, known };
  expect(joinPlans(versions)).toEqual({ ...opened, ...joined });
});

test('a form in which nothing was changed changes nothing, though it shows no seconds', () => {
  const at = (time: string) => new Date(`2026-05-05T${time}`).getTime();
  const opened = { UserId: 'ada', TaskIds: ['1'], StartDate: at('08:30:15'), EndDate: at('09:30:15') };
  const given = toAssignment(getStartValues({}, opened, AssessmentType.PACKAGE_LEVEL));
  const held = toPlan({ ...opened, StartDate: at('12:00'), EndDate: at('13:00') });
  // The form shows 08:30 for 08:30:15. Only when compared with `shown` does the input look
  // unchanged, so that the present 12:00 stays.
  const known = [{ held: toPlan(opened), shown: toShown(toPlan(opened)) }];
  expect(joinPlans({ given, held, known })).toEqual(held);
});

test.each([
  ['nothing', {}, {}],
  ['the start', { startDate: '08:40' }, { startDate: '08:40' }],
  ['the end', { endDate: '10:00' }, { endDate: '10:00' }],
  ['both', { startDate: '10:30', endDate: '11:30' }, { startDate: '10:30', endDate: '11:30' }],
])('of a plan with seconds, a lead who moves %s changes only that', (_, chosen, changed) => {
  const toTimes = (times: object) =>
    Object.fromEntries(Object.entries(times).map(([name, time]) => [name, Date.parse(`2026-05-05T${time}`)]));
  // This shows as 08:30 to 09:30. With a start at 08:40 the length is 50 minutes, so the end is
  // again 09:30, which shows as before and keeps its 10 seconds.
  const held = { ...opened, ...toTimes({ startDate: '08:30:50', endDate: '09:30:10' }) };
  const known = [{ held, shown: toShown(held) }];
  const given = { ...toShown(held), ...toTimes(chosen) };
  const joined = joinPlans({ given, held, known });
  expect(joined).toEqual({ ...held, ...toTimes(changed) });
  // A second try from the same form, whose first answer was lost.
  expect(joinPlans({ given, held: joined, known: [...known, { held: joined, shown: given }] })).toEqual(
    joined,
  );
});
