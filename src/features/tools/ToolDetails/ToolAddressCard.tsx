import { Card, Text } from '~/components';
import { FieldRow } from '~/components/FieldRow';
import { useTranslation } from '~/i18n';
import type { RecordOf } from '~/schema';

/** Where the tool is kept, as far as that is known. */
export function ToolAddressCard({
  Street = '',
  HouseNumber = '',
  City,
  Country,
  PostalCode,
}: RecordOf<'Address'>) {
  const { t } = useTranslation('screens');
  if (![Street, HouseNumber, City, Country, PostalCode].some(Boolean)) return null;
  return (
    <Card dir="column">
      <Text type="h6" role="heading">
        {t('ToolDetails.address')}
      </Text>
      <FieldRow field={`${t('ToolDetails.street')}:`} value={`${Street} ${HouseNumber}`} />
      <FieldRow field={`${t('ToolDetails.city')}:`} value={City} />
      <FieldRow field={`${t('ToolDetails.country')}:`} value={Country} />
      <FieldRow field={`${t('ToolDetails.postalCode')}:`} value={PostalCode} />
    </Card>
  );
}
