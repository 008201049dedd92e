/*
 * Shows a request as a card whose whole content is a single pressable area. Its rows are the tags
 * for type and number, the coloured tags for priority and status, the title, the `MetaItem` lines
 * and the round tags of the extension fields. Parts without data are left out. The card keeps no
 * state: what it shows and whether it can be pressed follow from the properties alone.
 */
import type { ComponentProps } from 'react';
import { View } from 'react-native';
import { Pressable } from '../primitives/Pressable';
import { Text } from '../primitives/Text';
import { createStylesheet, hexToRGBA } from '../theme';
import { Card } from './Card';
import { MetaItem } from './Meta';
import { Tag } from './Tag';

/**
 * Without a label no tag is drawn, even if there is a colour. With a colour, the tag gets that
 * colour for its text and a fill of the same colour at 20 percent, instead of the half strength
 * that `Tag` picks by itself. Without one, the background stays empty, too, and `Tag` falls back
 * to grey.
 */
interface Labelled {
  label?: string;
  color?: string;
}

interface Props {
  ticketType?: string;
  /** The number that users know. */
  ticketId?: string;
  priority?: Labelled;
  status?: Labelled;
  title?: string;
  /** Where the damage is. */
  meta?: ComponentProps<typeof MetaItem>[];
  /**
   * Empty texts are dropped. The tags are keyed by their place and not by their text, because two
   * fields may have the same text and keys must differ.
   */
  extensionFields?: string[];
  focused?: boolean;
  onPress?: () => void;
  disabled?: boolean;
}

/** A request in a list. */
export function TicketCard({ ticketType, ticketId, priority, status, title, meta = [], ...props }: Props) {
  const { extensionFields = [], focused, onPress, disabled = false } = props;
  // Without a handler the card is as inert as a disabled one: it has no button role, so screen
  // readers don't offer a press that does nothing.
  const isEnabled = Boolean(onPress) && !disabled;
  return (
    <Card focused={focused}>
      <Pressable
        role={isEnabled ? 'button' : undefined}
        aria-current={focused || undefined}
        disabled={!isEnabled}
        onPress={onPress}
      >
        <View style={styles.rows}>
          <View style={styles.tags}>
            {[ticketType, ticketId].filter(Boolean).map((text, place) => (
              <Tag key={place.toString()} typography="body3">
                {text}
              </Tag>
            ))}
            {[priority, status].map(
              (tag, place) =>
                !!tag?.label && (
                  <Tag
                    key={place.toString()}
                    color={tag.color}
                    background={tag.color && hexToRGBA(tag.color, 20)}
                  >
                    {tag.label}
                  </Tag>
                ),
            )}
          </View>
          {!!title && <Text color="grey900">{title}</Text>}
          {meta.map((item, place) => (
            <MetaItem key={place.toString()} {...item} />
          ))}
          {extensionFields.length > 0 && (
            <View style={styles.tags}>
              {extensionFields.filter(Boolean).map((text, place) => (
                <Tag key={place.toString()} typography="body3" style={styles.round}>
                  {text}
                </Tag>
              ))}
            </View>
          )}
        </View>
      </Pressable>
    </Card>
  );
}

const styles = createStylesheet(({ spacing }) => ({
  rows: { gap: spacing.m },
  tags: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  round: { borderRadius: 20 },
}));
