import { getTranslationByDescription } from '~/core/labels';
import { getBusinessesPartnerName } from '~/models/people/partners';
import { AddressType, type RecordOf } from '~/schema';

/** One entry of an order's partners. Both records are missing until they are loaded. */
export interface PartnerWithRole {
  BusinessPartner?: RecordOf<'BusinessPartner'>;
  BusinessPartnerRole?: RecordOf<'BusinessPartnerRole'>;
}

/** What the screens show of a partner. */
export const describePartner = ({ BusinessPartner = {}, BusinessPartnerRole }: PartnerWithRole) => ({
  name: getBusinessesPartnerName(BusinessPartner),
  role: getTranslationByDescription(BusinessPartnerRole?.Descriptions),
  addressId: BusinessPartner.Addresses?.find(it => it.AddressType === AddressType.DEFAULT)?.AddressId,
});
