/*
 * Draws a white bar of fixed height with a line along its top and lays its children out in a row,
 * at the far end unless the caller picks another `justifyContent`.
 */
import type { ReactNode } from 'react';
import { View, type ViewStyle } from 'react-native';
import { createStylesheet, footerHeight, spacing } from '../theme';

interface FooterProps {
  children?: ReactNode;
  /** How the children are spread along the bar. */
  spacing?: ViewStyle['justifyContent'];
}

/**
 * The prop is renamed because `spacing` in this module is the theme's scale, which the styles
 * read.
 */
export const Footer = ({ children, spacing: justifyContent = 'flex-end' }: FooterProps) => (
  <View style={[styles.footer, { justifyContent }]}>{children}</View>
);

const styles = createStylesheet(({ colors }) => ({
  footer: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.xl,
    height: footerHeight,
    paddingHorizontal: spacing.lg,
    borderTopWidth: 1,
    borderColor: colors.grey300,
    backgroundColor: colors.white,
  },
}));
