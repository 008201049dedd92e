/*
 * Checks which partner ids selectContactPartners keeps, using a state that holds nothing but
 * contacts.
 */
import { expect, test } from 'vitest';
import type { RootState } from '~/core/store';
import { selectContactPartners } from './contactPartners';

test("a contact person has only the partners that are on the device and have a person's or a company's name", () => {
  // The last two must drop out for different reasons: 'nameless' has a record without a name,
  // 'elsewhere' has no record at all.
  const ids = ['school', 'deputy', 'nameless', 'elsewhere'];
  const contacts = {
    caretaker: { BusinessPartners: ids.map(BusinessPartnerId => ({ BusinessPartnerId })) },
    school: { BusinessPartnerName: 'Harbour School' },
    deputy: { FirstName: 'Karin' },
    nameless: {},
  };
  const state = { contacts } as unknown as RootState;
  expect(selectContactPartners(state, 'caretaker')).toEqual(['school', 'deputy']);
  expect(selectContactPartners(state, 'elsewhere')).toEqual([]);
});
