import { expect, test } from 'vitest';
import { isTeamContested, joinPlans, type Plan } from './plan';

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
