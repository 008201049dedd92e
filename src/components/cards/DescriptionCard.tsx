import type { ComponentProps } from 'react';
import { Card } from '../Card';
import { Text } from '../Text';

interface DescriptionCardProps extends ComponentProps<typeof Card> {
  description?: string;
  /** Cuts the text after this number of lines. With 0 it shows the whole text. */
  numberOfLines?: number;
}

export const DescriptionCard = ({ description, numberOfLines = 0, ...rest }: DescriptionCardProps) => (
  <Card {...rest}>
    <Text type="body2" numberOfLines={numberOfLines || undefined} style={readable}>
      {description}
    </Text>
  </Card>
);

/** The line height for long texts. */
export const readable = { lineHeight: 20 };
