/*
 * Joins an icon button to a pop-over and toggles it with each press. Whether it is open is known
 * to `Popover` alone; this component keeps just a ref to its handle and asks it at the moment of
 * the press. The button takes the anchor ref from `Popover.Outer`, which is how the box finds its
 * place.
 */
import { type ReactNode, useRef } from 'react';
import type { IconName } from '~/headless/Glyph';
import { TouchTarget } from '~/headless/TouchTarget';
import { Icon } from '../primitives/Icon';
import { Pressable } from '../primitives/Pressable';
import type { ColorName } from '../theme';
import { Popover, type PopoverHandle } from './Popover';

interface TooltipProps {
  /** The content of the pop-over. */
  children?: ReactNode;
  icon: IconName;
  size?: number;
  color?: ColorName;
  disabled?: boolean;
  /** Tells a screen reader what the icon is for. */
  'aria-label'?: string;
  onPress?: () => void;
  onOpen?: () => void;
  onClose?: () => void;
}

/** An icon that shows and hides a pop-over. */
export function Tooltip({
  children,
  icon,
  size = 20,
  color,
  disabled,
  onPress,
  onOpen,
  onClose,
  ...rest
}: TooltipProps) {
  const popover = useRef<PopoverHandle>(null);
  const press = () => {
    // Runs before the toggle, on closing presses as well as opening ones. If it throws, the
    // pop-over stays as it is.
    onPress?.();
    if (popover.current?.isVisible) popover.current.hide();
    else popover.current?.show();
  };
  return (
    <Popover ref={popover} onOpen={onOpen} onClose={onClose}>
      <Popover.Outer>
        {({ ref }) => (
          <Pressable {...rest} ref={ref} aria-haspopup="dialog" disabled={disabled} onPress={press}>
            <TouchTarget />
            <Icon name={icon} size={size} color={color} />
          </Pressable>
        )}
      </Popover.Outer>
      <Popover.Inner>{children}</Popover.Inner>
    </Popover>
  );
}
