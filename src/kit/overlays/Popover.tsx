/*
 * Opens a box beside an anchor element and closes it again, on demand of the parent through a ref.
 * `useOpening` holds the state, and only while `shown` is above 0 is the overlay mounted.
 * `useAnchored` then takes the refs of anchor and box and gets the box's place from
 * `placePopover`. The anchor's ref travels down by context, because the caller, not this
 * component, renders the element that needs it.
 */
import {
  Children,
  createContext,
  type ReactNode,
  type Ref,
  type RefObject,
  useContext,
  useImperativeHandle,
  useRef,
} from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { Overlay } from '~/headless/overlays/Overlay';
import { useAnchored } from '~/headless/overlays/useAnchored';
import { useOpening } from '~/headless/overlays/useOpening';
import { createStylesheet, kitTheme, spacing } from '../theme';
import { MAX_HEIGHT, placePopover } from './placePopover';

export interface PopoverHandle {
  show(): void;
  hide(): void;
  isVisible: boolean;
}

interface PopoverProps {
  ref?: Ref<PopoverHandle>;
  /** First the anchor, a `Popover.Outer`, then what shows beside it, a `Popover.Inner`. */
  children: ReactNode;
  onOpen?: () => void;
  onClose?: () => void;
  /** Called after `onOpen` and after `onClose`. */
  onToggle?: () => void;
  /**
   * The style from `useAnchored` comes after this one, so it wins where both set the same
   * property.
   */
  containerStyle?: StyleProp<ViewStyle>;
  /** The pop-over stays open when somebody presses beside it. */
  disableBackdrop?: boolean;
}

const AnchorRef = createContext<RefObject<View | null>>({ current: null });

/** A small box beside an element, above everything else. */
export function Popover({
  ref,
  children,
  onOpen,
  onClose,
  onToggle,
  containerStyle,
  disableBackdrop = false,
}: PopoverProps) {
  // The order decides the roles. `toArray` drops null and booleans, so if the first child is left
  // out by a condition, the second one becomes the anchor. Further children are ignored.
  const [outer, inner] = Children.toArray(children);
  const anchorRef = useRef<View>(null);
  const contentRef = useRef<View>(null);
  const { shown, show, hide, isVisible } = useOpening({
    onOpen() {
      onOpen?.();
      onToggle?.();
    },
    onClose() {
      onClose?.();
      onToggle?.();
    },
  });
  const { style } = useAnchored({
    anchorRef,
    contentRef,
    shown,
    place: (...frames) => placePopover(...frames, kitTheme.platform.OS === 'windows'),
  });

  useImperativeHandle(
    ref,
    () => ({
      show,
      hide,
      // A getter, so that each read asks `useOpening` afresh. A plain property would keep the
      // value from when the handle was built.
      get isVisible() {
        return isVisible();
      },
    }),
    [show, hide, isVisible],
  );

  return (
    <>
      <AnchorRef value={anchorRef}>{outer}</AnchorRef>
      {shown > 0 && (
        <Overlay onPressOutside={disableBackdrop ? undefined : hide} onEscape={hide}>
          <View ref={contentRef} style={[styles.box, containerStyle, style]}>
            {inner}
          </View>
        </Overlay>
      )}
    </>
  );
}

/** Calls its child with a reference for the element beside which the pop-over opens. */
Popover.Outer = ({ children }: { children: (anchor: { ref: RefObject<View | null> }) => ReactNode }) =>
  children({ ref: useContext(AnchorRef) });

Popover.Inner = ({ children }: { children?: ReactNode }) => children;

const styles = createStylesheet(({ colors }) => ({
  box: {
    position: 'absolute',
    maxHeight: MAX_HEIGHT,
    padding: spacing.m,
    borderRadius: 4,
    backgroundColor: colors.white,
    boxShadow: '0 2px 8px rgba(0, 0, 0, 0.25)',
  },
}));
