import { expect, it } from 'vitest';
import type { RootState } from '~/core/store';
import { timeEntryCheck } from './timeEntryCheck';

const booked = { data: { own: { one: {} } } };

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
])('%s', (_, status, state, isValid) => {
  const rootState = {
    timeConfirmations: { data: {} },
    time: {},
    workOrderSchedulingAssignment: { selectedId: 'own' },
    ...state,
  } as unknown as RootState;
  const settings = { MandatoryForStatuses: ['FINISHED'] };
  expect(timeEntryCheck.validation({ status, settings, rootState })).toEqual({ isValid });
});
