import { Children, type ReactNode, useState } from 'react';
import { StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';
import type { IconName } from '~/headless/Glyph';
import { TouchTarget } from '~/headless/TouchTarget';
import { FocusBar } from './FocusBar';
import { Icon } from './Icon';
import { Column, Row } from './Stack';
import { Text, type TextProps } from './Text';
import { type ThemeColor, theme } from './theme';

interface CardProps extends ViewProps {
  /** A collapsible card folds its content; a navigation card shows that a press opens something. */
  type?: 'collapsible' | 'navigation';
  /** Whether a collapsible card is folded at first. */
  collapsed?: boolean;
  title?: string;
  subtitle?: string;
  /** Properties for the title and the subtitle. */
  titleProps?: TextProps;
  /** Shown in place of the subtitle. */
  Right?: ReactNode;
  icon?: IconName;
  iconSize?: number;
  iconColor?: ThemeColor;
  /** Direction of the content. */
  dir?: ViewStyle['flexDirection'];
  onPress?: () => void;
  disabled?: boolean;
  /** Marks the card as the one shown in the detail pane. */
  focused?: boolean;
  /** Marks the card as failing a required check. */
  required?: boolean;
  disablePadding?: boolean;
  disableChildrenPadding?: boolean;
}

export function Card({
  type,
  collapsed = true,
  title,
  subtitle,
  titleProps,
  Right,
  icon,
  iconSize,
  iconColor,
  children,
  dir = 'row',
  onPress,
  disabled = false,
  focused = false,
  required = false,
  disablePadding = false,
  disableChildrenPadding = false,
  style,
  ...rest
}: CardProps) {
  const [isFolded, setFolded] = useState(collapsed);
  const hasContent = Children.toArray(children).length > 0;
  const hasSubtitle = !!subtitle && Right === undefined;
  const isCollapsible = type === 'collapsible';
  const isPressable = !!onPress && !disabled;
  /** The header folds the card, unless the whole card can be pressed. */
  const isFoldable = isCollapsible && !disabled && !isPressable;
  const isExpanded = isCollapsible ? !isFolded : undefined;
  const press = () => {
    if (isCollapsible) setFolded(!isFolded);
    if (isPressable) onPress();
  };
  return (
    <Row
      role={isPressable ? roleOf(hasContent || Right) : undefined}
      aria-expanded={isPressable ? isExpanded : undefined}
      aria-current={focused || undefined}
      {...(required && { 'aria-invalid': true })}
      {...rest}
      onPress={isPressable ? press : undefined}
      style={[
        styles.card,
        !disablePadding && styles.padding,
        (isPressable || isFoldable) && styles.pressable,
        focused && styles.focused,
        required && styles.required,
        style,
      ]}
    >
      <Column style={styles.body}>
        <Row
          justify="space-between"
          role={isFoldable ? roleOf(Right) : undefined}
          aria-expanded={isFoldable ? isExpanded : undefined}
          onPress={isFoldable ? press : undefined}
          style={[
            !disablePadding && styles.header,
            isFoldable && styles.foldable,
            hasSubtitle && styles.wrapping,
          ]}
        >
          {isFoldable && <TouchTarget />}
          <Row style={[styles.heading, hasSubtitle && styles.besideSubtitle]}>
            {icon && <Icon name={icon} size={iconSize} color={iconColor} style={styles.icon} />}
            {!!title && (
              <Text {...titleProps} numberOfLines={3} style={[styles.title, titleProps?.style]}>
                {title}
              </Text>
            )}
          </Row>
          {Right !== undefined ? (
            <Row>
              {Right}
              {isCollapsible && (
                <Icon
                  name="chevron-right"
                  size={16}
                  testID="collapsible-iconChevronId"
                  style={[styles.fold, { transform: [{ rotate: isFolded ? '90deg' : '-90deg' }] }]}
                />
              )}
            </Row>
          ) : (
            hasSubtitle && (
              <Text
                type="body2"
                {...titleProps}
                numberOfLines={1}
                style={[styles.subtitle, titleProps?.style]}
              >
                {subtitle}
              </Text>
            )
          )}
        </Row>
        {hasContent && !(isCollapsible && isFolded) && (
          <View
            style={[
              { flexDirection: dir },
              dir === 'row' && styles.wrapping,
              !disableChildrenPadding && styles.sides,
              (!!icon || !!title) && styles.belowHeader,
            ]}
          >
            {children}
          </View>
        )}
      </Column>
      {type === 'navigation' && isPressable && (
        <Icon name="chevron-right" testID="iconChevronId" style={styles.chevron} />
      )}
      {focused && <FocusBar isRound />}
    </Row>
  );
}

/**
 * A button must not contain other controls, so a card with content is a link. Screen readers read out its content,
 * too.
 */
const roleOf = (content: ReactNode) => (content ? 'link' : 'button');

const styles = StyleSheet.create({
  card: { borderRadius: 4, backgroundColor: theme.colors.white },
  padding: { paddingVertical: 10 },
  pressable: { minHeight: 48 },
  focused: { backgroundColor: theme.colors.grey50 },
  required: { borderWidth: 1, borderColor: theme.colors.red500 },
  body: { flex: 1 },
  header: { paddingHorizontal: 10 },
  /** Above the content, so that the content doesn't take presses from the header's touch target. */
  foldable: { zIndex: 1 },
  heading: { flexGrow: 1, flexShrink: 1, flexBasis: 0, marginRight: 16 },
  /** If the two don't fit beside each other, such as with large texts, the subtitle stands below. */
  besideSubtitle: { flexBasis: 'auto' },
  icon: { marginRight: 10 },
  title: { flexShrink: 1 },
  subtitle: { flexShrink: 1, marginLeft: 'auto' },
  fold: { marginLeft: 10 },
  wrapping: { flexWrap: 'wrap', alignItems: 'center' },
  sides: { paddingHorizontal: 10 },
  belowHeader: { paddingTop: 10 },
  chevron: { marginHorizontal: 10 },
});
