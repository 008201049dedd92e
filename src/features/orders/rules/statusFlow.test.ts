/*
 * Checks that the settings narrow the actions which `selectStatusFlow` answers, but leave the main
 * and the cancel button alone.
 */
import { expect, test } from 'vitest';
import type { RootState } from '~/core/store';
import type { MobileStatuses } from '~/schema';
import { detailsStatusFlow, previewStatusFlow, selectStatusFlow } from './statusFlow';

/**
 * 'PAUSED' is visible for 'IN_PROGRESS' but isn't among the actions of that flow, so the settings
 * must not add it.
 */
const shown = { IN_PROGRESS: ['FINISHED', 'PAUSED', 'PARTLY_FINISHED'], OPEN: ['IN_PROGRESS'] };
const state = {
  orders: { byId: { pump: { OrderTypeId: 'REPAIR', OrganizationId: 'north' } }, selectedId: 'pump' },
  workOrderSettings: {
    repairs: {
      RelevantOrderTypes: ['REPAIR'],
      Organizations: ['north'],
      StatusFlow: Object.entries(shown).map(([StatusKey, targets]) => ({
        StatusKey,
        Fields: [
          ...targets.map(StatusKey => ({ StatusKey, IsVisible: true })),
          { StatusKey: 'TRAVEL_BACK', IsVisible: false },
        ],
      })),
    },
  },
  statusTypes: { FINISHED: { Descriptions: [{ Language: 'EN', Text: 'Done' }] } },
} as unknown as RootState;

/** The status of the main button, the labels of the actions, and the status of the cancel button. */
const flowOf = (status: MobileStatuses, flow: typeof detailsStatusFlow) => {
  const found = selectStatusFlow(state, status, flow);
  return found && [found.submit, found.actions.map(({ label }) => label), found.cancel];
};

test('the settings only hide actions', () => {
  // The actions keep the order of the flow, not that of the settings. Only 'FINISHED' has a
  // description, so the other label is the status itself.
  expect(flowOf('IN_PROGRESS', detailsStatusFlow)).toEqual([
    'FINISHED',
    ['PARTLY_FINISHED', 'Done'],
    'PAUSED',
  ]);
  // Without settings for this status all its actions are hidden, yet the main button stays.
  expect(flowOf('TRAVEL_BACK', detailsStatusFlow)).toEqual(['IN_PROGRESS', [], undefined]);
  expect(flowOf('OPEN', previewStatusFlow)).toEqual(['IN_PROGRESS', ['IN_PROGRESS'], undefined]);
  expect(flowOf('FINISHED', previewStatusFlow)).toBeUndefined();
});
