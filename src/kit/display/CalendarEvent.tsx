/*
 * Shows an event as a card with two rows: label and tags above, time and duration below. The whole
 * card is the press target, and props not used here go on to Card.
 */
import type { ComponentProps } from 'react';
import { View } from 'react-native';
import { Pressable } from '../primitives/Pressable';
import { Text } from '../primitives/Text';
import { createStylesheet } from '../theme';
import { Card } from './Card';
import { Tag } from './Tag';

/**
 * Card's children are left out because the component fills the card itself, with one child and so
 * one section without separators.
 */
interface Props extends Omit<ComponentProps<typeof Card>, 'children'> {
  label?: string;
  tags?: string[];
  /** When the event takes place. */
  sublabel?: string;
  duration?: string;
  /**
   * Without it the card is disabled and has no button role, so it isn't announced as something to
   * press.
   */
  onPress?: () => void;
  disabled?: boolean;
}

/** An event or an on-call shift in a calendar. */
export const CalendarEvent = ({
  label,
  tags = [],
  sublabel,
  duration,
  onPress,
  disabled,
  ...card
}: Props) => (
  <Pressable role={onPress ? 'button' : undefined} onPress={onPress} disabled={disabled || !onPress}>
    <Card {...card}>
      <View style={styles.rows}>
        <View style={styles.row}>
          <Text typography="h7" numberOfLines={1} style={styles.label}>
            {label}
          </Text>
          <View style={styles.tags}>
            {tags.map((tag, place) => (
              <Tag key={place.toString()} typography="body3" style={styles.tag}>
                {tag}
              </Tag>
            ))}
          </View>
        </View>
        <View style={styles.row}>
          <Text typography="label">{sublabel}</Text>
          <Text typography="label">{duration}</Text>
        </View>
      </View>
    </Card>
  </Pressable>
);

/**
 * The tags take at most half of the row and wrap there, while the label shrinks to one cut line.
 */
const styles = createStylesheet(({ spacing }) => ({
  rows: { gap: spacing.md },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: spacing.m },
  label: { flexShrink: 1 },
  tags: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end', gap: 10, maxWidth: '50%' },
  tag: { borderRadius: 20 },
}));
