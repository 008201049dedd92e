/*
 * Runs `selectTicketProfile` and `selectTicketCodes` in a row on a small handmade state, to check
 * whose profile decides about the damage codes: the asset's, then the location's, then that of the
 * ticket type.
 */
import { expect, test } from 'vitest';
import type { RootState } from '~/core/store';
import { selectTicketCodes, selectTicketProfile } from './ticketCodes';

/**
 * Each profile also names the group "empty". As the test compares the whole list, it fails if a
 * group without codes is offered.
 */
const toProfile = (group: string) => ({ Damages: { CatalogId: 'damages', CodeGroups: [group, 'empty'] } });
const state = {
  assets: { byId: { pump: { CatalogProfileId: 'PUMP' }, door: {}, cellar: {} } },
  ticketSettings: {},
  ticketTypes: { T1: { CatalogProfileId: 'GENERAL' } },
  catalogProfile: { GENERAL: toProfile('general'), 'T1~PUMP': toProfile('ofPumps') },
  catalog: {
    damages: {
      CodeGroups: [
        { CodeGroupId: 'general', Codes: [{ CodeId: 'noise' }] },
        { CodeGroupId: 'ofPumps', Codes: [{ CodeId: 'drips' }] },
        { CodeGroupId: 'empty', Codes: [] },
      ],
    },
  },
} as unknown as RootState;

test.each([
  ['a pump offers those of pumps', 'pump', 'cellar', 'ofPumps'],
  ['something at a pump offers those of pumps', 'door', 'pump', 'ofPumps'],
  ['anything else offers the general ones', 'door', 'cellar', 'general'],
  ['no asset offers the general ones', '', '', 'general'],
])('of all codes a request about %s', (_, assetId, locationId, expected) => {
  const codes = selectTicketCodes(state, selectTicketProfile(state, 'T1', { assetId, locationId }));
  expect(codes['Items.Damage'].map(({ CodeGroupId }) => CodeGroupId)).toEqual([expected]);
});
