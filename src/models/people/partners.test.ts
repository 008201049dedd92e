import { afterEach, expect, it } from 'vitest';
import type { RootState } from '~/core/store';
import { startApp } from '~tests/app';
import { address, selectAddress, selectContactAddress } from './address';
import { selectBusinessPartnerWithRole } from './businessPartner';
import { contacts, selectContact } from './contacts';
import { selectMainOrganization, selectUserOrganizations } from './organization';
import { partners, selectPartner } from './partners';

let app: Awaited<ReturnType<typeof startApp>>;
afterEach(() => app.stop());

const partner = (BusinessPartnerId: string, more = {}) => ({ BusinessPartnerId, ...more });

it('loads the partners of the orders, their contacts with the address, and the partners of these', async () => {
  const home = { AddressId: 'home', AddressType: 'DEFAULT' };
  app = await startApp({
    records: {
      BusinessPartner: [
        partner('customer'),
        partner('caretaker', { Addresses: [home], BusinessPartners: [partner('deputy'), {}] }),
        partner('deputy'),
        partner('stranger'),
      ],
      Address: [{ AddressId: 'home', City: 'Springfield' }, { AddressId: 'site' }, { AddressId: 'other' }],
    },
  });
  const { dispatch, getState } = app.store;
  const byId = {
    1: { BusinessPartnerId: 'customer', BusinessPartnerContactId: 'caretaker', AddressId: 'site' },
    2: { BusinessPartnerId: 'customer' },
  };
  const withOrders = (): RootState => ({
    ...getState(),
    orders: { ...getState().orders, byId, selectedId: '1' },
  });
  await partners.effects(dispatch).getPartners(undefined, withOrders());
  await contacts.effects(dispatch).getPartners(undefined, withOrders());
  expect(Object.keys(getState().partners)).toEqual(['customer']);
  expect(Object.keys(getState().contacts)).toEqual(['caretaker', 'deputy']);
  expect([selectPartner(getState(), 'stranger'), selectContact(getState(), 'stranger')]).toEqual([
    {},
    undefined,
  ]);

  expect(selectAddress(getState(), selectContactAddress(getState(), 'caretaker')).City).toBe('Springfield');
  await address.effects(dispatch).getAddress(undefined, withOrders());
  expect(Object.keys(getState().address)).toEqual(['home', 'site']);
  expect(selectContactAddress(getState(), 'caretaker', 'BILL_TO')).toBe('');
});

it('loads partners with their roles two hundred at a time, and none twice', async () => {
  const ids = Array.from({ length: 250 }, (_, i) => `p${i}`);
  app = await startApp({
    records: {
      BusinessPartner: ids.map(id => partner(id)),
      BusinessPartnerRole: [{ BusinessPartnerRoleId: 'owner', Title: 'Owner' }],
    },
  });
  const { dispatch, getState } = app.store;
  const load = (BusinessPartnerRole?: string) =>
    dispatch.businessPartner.getBusinessPartnersWithRoles({
      businessPartners: ids.map(BusinessPartnerId => ({ BusinessPartnerId, BusinessPartnerRole })),
    });
  const countHeld = () => Object.keys(getState().businessPartner.BusinessPartnersMap).length;
  await load();
  expect(countHeld()).toBe(200);
  await load();
  expect(countHeld()).toBe(250);

  await load('owner');
  const entries = [{ BusinessPartnerId: 'p7', BusinessPartnerRole: 'owner' }, { BusinessPartnerId: 'gone' }];
  expect(selectBusinessPartnerWithRole(getState(), entries)).toEqual([
    {
      BusinessPartner: partner('p7'),
      BusinessPartnerRole: { BusinessPartnerRoleId: 'owner', Title: 'Owner' },
    },
    { BusinessPartner: undefined, BusinessPartnerRole: undefined },
  ]);
});

it("finds the user's organisations", async () => {
  const organizations = ['a', 'b', 'c'].map(OrganizationId => ({ OrganizationId }));
  app = await startApp({
    user: { Email: 'ada@example.com', MainOrganizationId: 'c', Organizations: ['a'] },
    records: { Organization: organizations },
  });
  const state = app.store.getState();
  expect(selectUserOrganizations(state)).toEqual([{ OrganizationId: 'a' }, { OrganizationId: 'c' }]);
  expect(selectMainOrganization(state)).toEqual({ OrganizationId: 'c' });
});
