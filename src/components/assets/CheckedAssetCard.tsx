import type { ComponentProps } from 'react';
import { getIsRequired, getValidationColors, useValidation } from '~/components/checks/ValidationProvider';
import { useTranslation } from '~/i18n';
import { assetValidator } from '~/models/assets/assetValidator';
import { Card } from '../Card';
import { Column } from '../Stack';
import { Text } from '../Text';

/** A card for the assets of an order. It also says what is to be done at them before the work can be finished. */
export function CheckedAssetCard(props: ComponentProps<typeof Card>) {
  const { t } = useTranslation('cards');
  const result = useValidation(assetValidator);
  const isRequired = getIsRequired(result);
  const missing = (isRequired && result.missingFields) || [];
  return (
    <Column>
      <Card {...props} iconColor={getValidationColors(result)} required={isRequired} />
      {(missing as ('confirmation' | 'classifications' | 'documents')[]).map(name => (
        <Text key={name} type="caption" color="red500" style={{ marginLeft: 4 }}>
          {t('validation.error.general', { field: t(`validation.fields.${name}`) })}
        </Text>
      ))}
    </Column>
  );
}
