import type { ComponentProps } from 'react';
import { Card } from '~/components';

/** A card with products or with the fields of one. */
export const ProductSectionCard = (props: ComponentProps<typeof Card>) => (
  <Card dir="column" iconColor="grey700" titleProps={{ color: 'grey700' }} {...props} />
);
