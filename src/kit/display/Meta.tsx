import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import type { IconName } from '~/headless/Glyph';
import { getText } from '~/headless/getText';
import { Icon } from '../primitives/Icon';
import { Text, type TextProps } from '../primitives/Text';
import { createStylesheet, hexToRGBA, spacing } from '../theme';
import { Group } from './Group';

interface MetaItemProps {
  title?: string;
  description?: string;
  icon?: IconName;
  style?: StyleProp<ViewStyle>;
}

export function MetaItem({ title, description, icon, style }: MetaItemProps) {
  return (
    <View style={[styles.item, style]}>
      {icon && <Icon name={icon} />}
      <View style={styles.texts}>
        {!!title && (
          <Text typography="body2" color="grey900">
            {title}
          </Text>
        )}
        {!!description && (
          <Text typography="caption" color="grey900">
            {description}
          </Text>
        )}
      </View>
    </View>
  );
}

interface MetaContentProps {
  title?: string;
  /** The value: a text, or an element that is shown as it is. */
  children?: ReactNode;
  /** Properties for the value's text. */
  textProps?: TextProps;
}

export function MetaContent({ title, children, textProps }: MetaContentProps) {
  const text = getText(children);
  return (
    <View style={styles.content}>
      {!!title && (
        <View style={styles.start}>
          <View style={styles.title}>
            <Text typography="body2" style={styles.titleText}>
              {title}
            </Text>
          </View>
        </View>
      )}
      {text ? (
        <Text typography="body2" {...textProps} style={[styles.value, textProps?.style]}>
          {text}
        </Text>
      ) : (
        children
      )}
    </View>
  );
}

MetaItem.Group = Group;
MetaContent.Group = Group;

const styles = createStylesheet(() => ({
  item: { flexDirection: 'row', alignItems: 'center', gap: spacing.m },
  texts: { flexShrink: 1 },
  content: { flexDirection: 'row', alignItems: 'flex-start' },
  /** Wide enough for the title's longest word, also when texts are large, but never without room for the value. */
  start: {
    width: 'min-content' as 'auto',
    minWidth: `calc(25% + ${spacing.xxxl}px)` as '25%',
    maxWidth: `calc(50% + ${spacing.xxxl}px)` as '50%',
    paddingRight: spacing.md,
  },
  /** A long word first takes the room before the value, so that the values of several rows stay below each other. */
  title: {
    width: 'min-content' as 'auto',
    minWidth: `calc(100% - ${spacing.xxxl - spacing.md}px)` as '100%',
    maxWidth: '100%',
  },
  titleText: { color: hexToRGBA('black', 60) },
  value: { width: '66%', flexShrink: 1, minWidth: 0, color: hexToRGBA('black', 87) },
}));
