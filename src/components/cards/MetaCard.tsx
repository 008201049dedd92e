import type { ReactNode } from 'react';
import { type StyleProp, type TextStyle, View } from 'react-native';
import type { IconName } from '~/headless/Glyph';
import { getText } from '~/headless/getText';
import { Button, createStylesheet, Icon, MetaContent, Text } from '~/kit';
import type { TypographyName } from '~/kit/theme';
import { theme } from '../theme';

interface HeaderProps {
  title: string;
  icon?: IconName;
  /** A text for a button, or an element. */
  button?: ReactNode;
  onClickButton?: () => void;
  iconStyle?: StyleProp<TextStyle>;
  typography?: TypographyName;
}

/** The first line of a card of titled values. */
export function Header({ title, icon, button, onClickButton, iconStyle, typography = 'h7' }: HeaderProps) {
  return (
    <View style={styles.header}>
      <View style={styles.title}>
        {icon && <Icon name={icon} size={24} style={[styles.icon, iconStyle]} />}
        <Text typography={typography} role="heading" style={styles.text}>
          {title}
        </Text>
      </View>
      {getText(button) ? <Button onPress={onClickButton}>{button}</Button> : button}
    </View>
  );
}

/** Gives it the look and the place that the titles of the app's own cards have. */
export const cardHeading = {
  typography: 'body1',
  iconStyle: { fontSize: 20, lineHeight: 20, minWidth: 20, marginRight: 10, color: theme.colors.grey500 },
} as const;

/** A value with a title. */
export const Item = ({ title, value }: { title: string; value?: ReactNode }) => (
  <View style={styles.item}>
    <MetaContent title={title}>{value}</MetaContent>
  </View>
);

const styles = createStylesheet(({ spacing }) => ({
  header: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', minHeight: 20 },
  title: { flex: 1, flexDirection: 'row', alignItems: 'center' },
  icon: { marginRight: spacing.m },
  text: { flexShrink: 1, color: theme.colors.black },
  item: { marginTop: spacing.lg },
}));
