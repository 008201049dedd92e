/*
 * Runs the check against a small hand-made state in which the order's settings offer one active,
 * global activity. Each case replaces parts of that state and expects the status to be allowed or
 * refused.
 */
import { expect, it } from 'vitest';
import type { RootState } from '~/core/store';
import { timeEntryCheck } from './timeEntryCheck';

/**
 * Bookings are grouped by assignment and then by their own id. The check only counts the ids, so
 * an empty object will do as a booking. "own" is the selected assignment below.
 */
const booked = { data: { own: { one: {} } } };
const work = { IsActive: true, IsGlobal: true, Descriptions: [{ Language: 'EN', Text: 'Work' }] };

it.each<[string, string, object, isValid: boolean]>([
  ['wants a time', 'FINISHED', {}, false],
  [
    'takes one of another assignment for none',
    'FINISHED',
    { timeConfirmations: { data: { other: { one: {} } } } },
    false,
  ],
  ['is content with one', 'FINISHED', { timeConfirmations: booked }, true],
  ['is content with time that still runs', 'FINISHED', { time: { wosaId: 'own' } }, true],
  ['leaves other statuses alone', 'PAUSED', {}, true],
  ['asks for nothing if no activity is offered', 'FINISHED', { activityTypes: {} }, true],
])('%s', (_, status, state, isValid) => {
  const TimeConfirmation = { Types: [{ Key: 'work' }] };
  // The case is spread last and replaces whole slices instead of merging into them: an empty
  // activityTypes removes "work", so nothing can be booked and no time is demanded.
  const rootState = {
    activityTypes: { work },
    app: { user: {} },
    orders: { byId: { pump: { OrderTypeId: 'REPAIR', OrganizationId: 'north' } }, selectedId: 'pump' },
    workOrderSettings: {
      repairs: { RelevantOrderTypes: ['REPAIR'], Organizations: ['north'], TimeConfirmation },
    },
    timeConfirmations: { data: {} },
    time: {},
    workOrderSchedulingAssignment: { selectedId: 'own' },
    ...state,
  } as unknown as RootState;
  const settings = { MandatoryForStatuses: ['FINISHED'] };
  expect(timeEntryCheck.validation({ status, settings, rootState })).toEqual({ isValid });
});
