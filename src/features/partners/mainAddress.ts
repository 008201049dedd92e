/*
 * Finds the id of a partner's first DEFAULT address, otherwise undefined.
 */
import type { RecordOf } from '~/schema';

export const getMainAddressId = ({ Addresses = [] }: RecordOf<'BusinessPartner'> = {}) =>
  Addresses.find(({ AddressType }) => AddressType === 'DEFAULT')?.AddressId;
