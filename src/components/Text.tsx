/*
 * Gives the native text the theme's typography and colours, and makes it pressable only if it has
 * a link or a handler.
 */
import type { ComponentProps } from 'react';
import { Text as NativeText, type TextStyle } from 'react-native';
import { openLink } from '~/device/links';
import { drawText, fitRow } from '~/headless/drawText';
import { pressable } from '~/headless/pressable';
import { type TextType, type ThemeColor, theme } from './theme';

export interface TextProps extends Omit<ComponentProps<typeof NativeText>, 'onPress' | 'type'> {
  type?: TextType;
  color?: ThemeColor;
  align?: TextStyle['textAlign'];
  /** An address that a press opens. If it can't be opened, `onPress` is called. */
  link?: string;
  onPress?: () => void;
}

/**
 * The caller's `style` comes last and so wins over `type`, `color`, `align` and the underline of a
 * link.
 */
export function Text({
  type = 'body1',
  color = 'black',
  align = 'auto',
  link,
  onPress,
  style,
  children,
  ...rest
}: TextProps) {
  // Beside a link, the handler is only the fallback for when `openLink` returns a falsy result.
  // Without a link it runs on each press.
  const press = () => {
    if (!link || !openLink(link)) onPress?.();
  };
  return (
    <NativeText
      {...((link || onPress) && pressable(press, link ? 'link' : 'button'))}
      {...rest}
      style={[
        fitRow(rest.numberOfLines),
        theme.typography[type],
        { color: theme.colors[color], textAlign: align },
        !!link && { textDecorationLine: 'underline' },
        style,
      ]}
    >
      {drawText(children, rest.numberOfLines)}
    </NativeText>
  );
}
