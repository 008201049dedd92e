import { useTranslation } from '~/i18n';
import type { RecordOf } from '~/schema';
import { Card } from '../Card';
import { FieldRow } from '../FieldRow';
import { Text } from '../Text';

type AddressRowsCardProps = RecordOf<'Address'> & {
  /** The screen on which the card stands. It brings the labels. */
  screen: 'ToolDetails' | 'PartnerDetails';
};

/** The rows below the street. */
const rows = {
  ToolDetails: ['city', 'country', 'postalCode'],
  PartnerDetails: ['city', 'postalCode', 'country'],
} as const;

/** Where somebody or something can be found, as far as that is known. */
export function AddressRowsCard({
  screen,
  Street = '',
  HouseNumber = '',
  City,
  Country,
  PostalCode,
}: AddressRowsCardProps) {
  const { t } = useTranslation('screens');
  const values = { city: City, country: Country, postalCode: PostalCode };
  if (![Street, HouseNumber, City, Country, PostalCode].some(Boolean)) return null;
  return (
    <Card dir="column">
      <Text type="h6" role="heading">
        {t(`${screen}.address`)}
      </Text>
      <FieldRow field={`${t(`${screen}.street`)}:`} value={`${Street} ${HouseNumber}`} />
      {rows[screen].map(name => (
        <FieldRow key={name} field={`${t(`${screen}.${name}`)}:`} value={values[name]} />
      ))}
    </Card>
  );
}
