import type { ComponentProps } from 'react';
import { Card, Text } from '~/components';

interface DescriptionCardProps extends ComponentProps<typeof Card> {
  description?: string;
  /** Cuts the text after that many; 0 shows all of it. */
  numberOfLines?: number;
}

export const DescriptionCard = ({ description, numberOfLines = 0, ...rest }: DescriptionCardProps) => (
  <Card {...rest}>
    <Text type="body2" numberOfLines={numberOfLines || undefined} style={readable}>
      {description}
    </Text>
  </Card>
);

/** For texts of many lines. */
export const readable = { lineHeight: 20 };
