import type { ComponentProps } from 'react';
import { Card } from '../Card';
import { Column } from '../Stack';
import { Text } from '../Text';
import type { Validator } from './checks';
import { getIsRequired, getValidationColors, useValidation } from './ValidationProvider';

interface RequiredCardProps extends ComponentProps<typeof Card> {
  /** Something is missing, so the card is red. */
  isMissing?: boolean;
  /** Shown below the card while something is missing. */
  error: string;
}

/** A card for something that may be required, as in a form. */
export const RequiredCard = ({ isMissing = false, error, ...card }: RequiredCardProps) => (
  <Column>
    <Card type="navigation" iconColor={isMissing ? 'red500' : undefined} required={isMissing} {...card} />
    {isMissing && (
      <Text type="caption" color="red500" style={{ marginLeft: 4 }}>
        {error}
      </Text>
    )}
  </Column>
);

interface CheckedCardProps extends Omit<RequiredCardProps, 'isMissing'> {
  /** What the order needs before it gets its next status. */
  check: Validator;
}

/** A card of an order with a completion check. */
export function CheckedCard({ check, ...card }: CheckedCardProps) {
  const result = useValidation(check);
  return <RequiredCard isMissing={getIsRequired(result)} iconColor={getValidationColors(result)} {...card} />;
}
