/*
 * Checks the pure functions behind the assignment form: the proposed end, the joining of day and
 * time, the start values, the status after a change and the messages of the schema. Most cases
 * vary one shared set of valid values.
 */
import { expect, test } from 'vitest';
import { AssessmentType } from '~/schema';
import { getStatus } from '../models/teamBacklog';
import { getStartValues, joinDateAndTime, proposeEnd, schema } from './assignmentValues';

/**
 * Without a zone in the text the time is local, as are the times of day that the form works with.
 */
const at = (time: string) => new Date(`2026-05-05T${time}`).getTime();
const tasks = [
  { TaskId: '1', Duration: '2', DurationUnit: 'H' },
  { TaskId: '2', Duration: '30', DurationUnit: 'MIN' },
];
/**
 * The day fields carry times of day that differ from those of the time fields, so a result that
 * took 15:20 or 09:00 from them would show.
 */
const values = {
  userId: ['ada@example.com'],
  additionalUserIds: [],
  startDateForm: at('15:20'),
  startTimeForm: at('08:30'),
  endDateForm: at('09:00'),
  endTimeForm: at('10:30'),
  taskIds: ['1'],
};

test('the end follows from the start and the planned durations', () => {
  expect(proposeEnd(values, tasks)).toBe(at('10:30'));
  // 120 and 30 minutes after 08:30 is 11:00; an id without a task adds nothing.
  expect(proposeEnd({ ...values, taskIds: ['1', '2', 'gone'] }, tasks)).toBe(at('11:00'));
  expect(proposeEnd({ ...values, taskIds: [] }, tasks)).toBeUndefined();
  // 0 stands for a time that isn't chosen, not for midnight.
  expect(proposeEnd({ ...values, startTimeForm: 0 }, tasks)).toBeUndefined();
});

test('a time of day stays the same on the day on which the clocks change', () => {
  // In Central Europe the clocks go forward that night. Adding eight and a half hours to midnight
  // would give 09:30 there, so the hour must be set, not added.
  const date = new Date('2026-03-29T20:00').getTime();
  expect(new Date(joinDateAndTime({ date, time: at('08:30') })).getHours()).toBe(8);
  // The second 02:15 of that day.
  const time = Date.parse('2026-10-25T01:15Z');
  // Central Europe has 02:15 twice that night. Building the time from hour and minute alone could
  // yield the first one, an hour too early.
  expect(joinDateAndTime({ date: time, time })).toBe(time);
});

test('an assignment opens as it is, and the whole order has all tasks', () => {
  const assignment = { UserId: 'bob@example.com', AdditionalUserIds: ['gone@example.com'], TaskIds: ['2'] };
  const { PACKAGE_LEVEL, ORDER_LEVEL } = AssessmentType;
  // The coworker stays although the details name no such user: opening an assignment mustn't
  // change it.
  expect(getStartValues({ Tasks: tasks }, assignment, PACKAGE_LEVEL, 'ada@example.com')).toMatchObject({
    userId: ['bob@example.com'],
    additionalUserIds: ['gone@example.com'],
    taskIds: ['2'],
  });
  expect(getStartValues({ Tasks: tasks }, undefined, ORDER_LEVEL, 'ada@example.com')).toMatchObject({
    userId: ['ada@example.com'],
    taskIds: ['1', '2'],
  });
});

test('the status stays while the lead and all tasks stay', () => {
  const assignment = { UserId: 'ada@example.com', TaskIds: ['1'], MobileStatus: 'PAUSED' as const };
  // An added task keeps the status; in the next case task 1 is dropped, which sets it back.
  expect(getStatus({ ...values, taskIds: ['1', '2'] }, assignment)).toBe('PAUSED');
  expect(getStatus({ ...values, taskIds: ['2'] }, assignment)).toBe('DISPATCHED');
  expect(getStatus({ ...values, userId: ['bob@example.com'] }, assignment)).toBe('DISPATCHED');
  expect(getStatus(values)).toBe('DISPATCHED');
});

// Each change is laid over the valid values, and undefined means that the form accepts them. The
// last case has an end equal to the start, which is refused too.
test.each([
  [{}, undefined],
  [{ userId: [] }, 'Assign TO is required'],
  [{ taskIds: [] }, 'Minimum 1 Tasks is required'],
  [{ startDateForm: 0 }, 'Start Date is required'],
  [{ endTimeForm: 0 }, 'End Time is required'],
  [{ endTimeForm: at('08:30') }, 'End Time must be greater than start time'],
])('with %o the form says: %s', async (change, message) => {
  const problem = await schema.validate({ ...values, ...change }).then(
    () => undefined,
    ({ errors }) => errors[0],
  );
  expect(problem).toBe(message);
});
