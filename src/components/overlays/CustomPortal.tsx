import {
  type ReactNode,
  type Ref,
  type RefObject,
  Suspense,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import { Pressable, StyleSheet, View, type ViewProps } from 'react-native';
import { useEscape } from '~/device/focus/dialogFocus';
import { getPlatform } from '~/device/launch';
import { Overlay } from '~/headless/overlays/Overlay';
import { Portal } from '~/headless/overlays/Portal';
import { type Frame, useAnchored } from '~/headless/overlays/useAnchored';
import { useOpening } from '~/headless/overlays/useOpening';
import { TouchTarget } from '~/headless/TouchTarget';
import { useIsTablet } from '~/hooks/useIsTablet';
import { useTranslation } from '~/i18n';
import { Icon } from '../Icon';
import { Spinner } from '../Spinner';
import { theme } from '../theme';
import { CustomPortalPosition, placePortal } from './placePortal';

export interface CustomPortalHandle {
  show(): void;
  hide(): void;
  isVisible(): boolean;
}

interface CustomPortalProps {
  ref?: Ref<CustomPortalHandle>;
  /** Draws the element that opens the content. The content is placed beside the element that gets `anchorRef`. */
  renderHeader: (anchorRef: RefObject<View | null>) => ReactNode;
  children?: ReactNode;
  position?: CustomPortalPosition;
  /** On a phone the content fills the screen, unless this is false. */
  fullScreen?: boolean;
  maxWidth?: number;
  /** For content that would not fit into the width of a narrow anchor. */
  minWidth?: number;
  maxHeight?: number;
  /** The header can still be used while the content is open. */
  persistHeader?: boolean;
  /** The screen can still be used while the content is open. Pressing it doesn't close the content. */
  disableClose?: boolean;
  onOpen?: () => void;
  onClose?: () => void;
}

/** Content that opens beside an element: a pop-over, or on a phone a sheet over the whole screen. */
export function CustomPortal({
  ref,
  renderHeader,
  children,
  position = CustomPortalPosition.AUTO,
  fullScreen = true,
  maxWidth,
  minWidth,
  maxHeight = 280,
  persistHeader = false,
  disableClose = false,
  onOpen,
  onClose,
}: CustomPortalProps) {
  const isTablet = useIsTablet();
  const anchorRef = useRef<View>(null);
  const contentRef = useRef<View>(null);
  // The content keeps the frame with which it was opened. Another one would draw it anew when a tablet is turned.
  const [isSheet, setSheet] = useState(false);
  const { shown, show, hide, isVisible } = useOpening({
    onOpen() {
      setSheet(fullScreen && !isTablet);
      onOpen?.();
    },
    onClose,
  });
  const coversAnchor = !disableClose && !persistHeader;
  const { anchor, style } = useAnchored({
    anchorRef,
    contentRef,
    shown,
    place: (...frames) => placePortal({ position, maxWidth, minWidth, maxHeight, coversAnchor }, ...frames),
  });

  useImperativeHandle(ref, () => ({ show, hide, isVisible }), [show, hide, isVisible]);

  return (
    <>
      {renderHeader(anchorRef)}
      {shown > 0 && draw()}
    </>
  );

  function draw() {
    const content = <Suspense fallback={<Loading />}>{children}</Suspense>;
    if (isSheet) return <Sheet onBack={hide}>{content}</Sheet>;
    const frame = {
      ref: contentRef,
      style: [styles.frame, { maxHeight }, getPlatform() === 'windows' && styles.border, style],
      children: content,
    };
    if (coversAnchor)
      return (
        <Overlay onPressOutside={hide} onEscape={hide}>
          <View {...frame} />
        </Overlay>
      );
    return (
      <Portal>
        {!disableClose && anchor && <Around frame={anchor} onPress={hide} />}
        <Aside {...frame} onEscape={hide} />
      </Portal>
    );
  }
}

const Loading = () => (
  <View style={styles.loading}>
    <Spinner size="large" />
  </View>
);

interface AsideProps extends ViewProps {
  ref: RefObject<View | null>;
  onEscape: () => void;
}

/** A pop-over that leaves the focus in the screen, but closes with Escape. */
function Aside({ onEscape, ...rest }: AsideProps) {
  useEscape(rest.ref, onEscape);
  return <View {...rest} />;
}

/** Covers everything around a frame, so that a press there can close the content. */
const Around = ({ frame: { x, y, width, height }, onPress }: { frame: Frame; onPress: () => void }) =>
  [
    { top: 0, left: 0, right: 0, height: y },
    { top: y + height, left: 0, right: 0, bottom: 0 },
    { top: y, height, left: 0, width: x },
    { top: y, height, left: x + width, right: 0 },
  ].map(side => (
    <Pressable
      key={JSON.stringify(side)}
      aria-hidden
      tabIndex={-1}
      onPress={onPress}
      style={[styles.around, side]}
    />
  ));

function Sheet({ children, onBack }: { children: ReactNode; onBack: () => void }) {
  const { t } = useTranslation();
  return (
    <Overlay
      onPressOutside={onBack}
      onEscape={onBack}
      style={[styles.sheet, getPlatform() === 'ios' && styles.belowStatusBar]}
    >
      <View pointerEvents="box-none" style={styles.bar}>
        <Pressable role="button" aria-label={t('commons:back')} onPress={onBack}>
          <TouchTarget />
          <Icon name="arrow-left" color="main" />
        </Pressable>
      </View>
      <View style={styles.card}>{children}</View>
    </Overlay>
  );
}

const styles = StyleSheet.create({
  frame: {
    position: 'absolute',
    justifyContent: 'center',
    padding: 2,
    borderRadius: 5,
    backgroundColor: theme.colors.white,
    boxShadow: '0 2px 8px rgba(0, 0, 0, 0.25)',
  },
  border: { borderWidth: 1, borderColor: theme.colors.grey700 },
  loading: { height: 100, justifyContent: 'center' },
  around: { position: 'absolute', cursor: 'auto' },
  sheet: { backgroundColor: theme.colors.grey100 },
  belowStatusBar: { paddingTop: 40 },
  bar: { flexDirection: 'row', paddingVertical: 15, paddingHorizontal: 10 },
  card: {
    flexShrink: 1,
    margin: 10,
    marginTop: 5,
    borderRadius: 4,
    backgroundColor: theme.colors.white,
  },
});
