/*
 * Shows an icon button that opens its children in an overlay and places them below the icon.
 * `useOpening` holds whether the box is open, and `useAnchored` turns the frames of the icon and
 * the layer into a position through `placeBelow`. A press outside or Escape closes the box again.
 */
import { type ReactNode, useRef } from 'react';
import { View, type ViewStyle } from 'react-native';
import type { IconName } from '~/headless/Glyph';
import { Overlay } from '~/headless/overlays/Overlay';
import { type Frame, useAnchored } from '~/headless/overlays/useAnchored';
import { useOpening } from '~/headless/overlays/useOpening';
import { TouchTarget } from '~/headless/TouchTarget';
import { Icon } from '../primitives/Icon';
import { Pressable } from '../primitives/Pressable';
import { type ColorName, createStylesheet } from '../theme';

interface Props {
  icon: IconName;
  iconColor?: ColorName;
  iconSize?: number;
  disabled?: boolean;
  /** The name for screen readers. */
  'aria-label': string;
  children?: ReactNode;
}

/**
 * Both the style of the box and `placeBelow` use this width. If they differed, the box would be
 * off centre or could cross the right edge.
 */
const MAX_WIDTH = 200;

/** An icon that opens a small box below it. */
export function ActionButton({ icon, iconColor, iconSize = 20, disabled, children, ...rest }: Props) {
  const anchorRef = useRef<View>(null);
  const contentRef = useRef<View>(null);
  // The overlay is mounted only while `shown` is above 0, so the children lose their own state
  // when the box closes.
  const { shown, show, hide } = useOpening({});
  const { style } = useAnchored({ anchorRef, contentRef, shown, place: placeBelow });
  return (
    <>
      <Pressable {...rest} ref={anchorRef} aria-haspopup="dialog" disabled={disabled} onPress={show}>
        <TouchTarget />
        <Icon name={icon} size={iconSize} color={iconColor} />
      </Pressable>
      {shown > 0 && (
        <Overlay label={rest['aria-label']} onPressOutside={hide} onEscape={hide}>
          <View ref={contentRef} style={[styles.box, style]}>
            {children}
          </View>
        </Overlay>
      )}
    </>
  );
}

/** In the middle below the icon, unless the box would leave the screen there. */
function placeBelow(icon: Frame, layer: Frame): ViewStyle {
  // An icon at x 330 with a width of 20 gives 330 + 10 - 100 = 240. On a layer 360 wide the limit
  // is 160, so the box moves left to 160. On a layer narrower than the box that limit is negative,
  // and the outer `Math.max` keeps the left edge at 0.
  const left = icon.x + icon.width / 2 - MAX_WIDTH / 2;
  return { top: icon.y + icon.height, left: Math.max(0, Math.min(left, layer.width - MAX_WIDTH)) };
}

const styles = createStylesheet(({ colors, spacing }) => ({
  box: {
    position: 'absolute',
    width: MAX_WIDTH,
    padding: spacing.m,
    borderRadius: 4,
    backgroundColor: colors.white,
    boxShadow: '0 2px 8px rgba(0, 0, 0, 0.25)',
  },
}));
