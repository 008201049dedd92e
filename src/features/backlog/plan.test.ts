import { expect, test } from 'vitest';
import { AssessmentType } from '~/schema';
import { getStartValues, toAssignment } from './Editor/assignmentValues';
import { isTeamContested, joinPlans, type Plan, toPlan, toShown } from './plan';

const opened: Plan = {
  userId: ['ada'],
  additionalUserIds: ['bob'],
  taskIds: ['1', '2'],
  startDate: 1,
  endDate: 2,
};
const toCarl = { userId: ['carl'], additionalUserIds: [] };
const later = { startDate: 5, endDate: 6 };

test.each<[string, Partial<Plan>, Partial<Plan>, Partial<Plan>, boolean]>([
  ['other people, while the lead moves it', later, toCarl, { ...toCarl, ...later }, false],
  ['the same people', toCarl, toCarl, toCarl, false],
  ['another co-worker, while the lead chooses a team', toCarl, { additionalUserIds: ['eve'] }, toCarl, true],
  ['a time that the lead moves, too', later, { startDate: 3, endDate: 4 }, later, false],
  ['tasks', { taskIds: ['2', '3'] }, { taskIds: ['1', '2', '4'] }, { taskIds: ['2', '3', '4'] }, false],
])('somebody else has chosen %s', (_, changes, others, joined, isContested) => {
  const versions = {
    given: { ...opened, ...changes },
    held: { ...opened, ...others },
    known: [{ held: opened, shown: opened }],
  };
  expect(joinPlans(versions)).toEqual({ ...opened, ...joined });
  expect(isTeamContested(versions)).toBe(isContested);
});

test('a form in which nothing was changed changes nothing, though it shows no seconds', () => {
  const at = (time: string) => new Date(`2026-05-05T${time}`).getTime();
  const opened = { UserId: 'ada', TaskIds: ['1'], StartDate: at('08:30:15'), EndDate: at('09:30:15') };
  const given = toAssignment(getStartValues({}, opened, AssessmentType.PACKAGE_LEVEL));
  const held = toPlan({ ...opened, StartDate: at('12:00'), EndDate: at('13:00') });
  const known = [{ held: toPlan(opened), shown: toShown(toPlan(opened)) }];
  expect(joinPlans({ given, held, known })).toEqual(held);
});
