import { createContext, type ReactNode, use, useContext, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { createPortal, useHiddenWithScreen } from '~/device/portal';

const PortalLayer = createContext<View | null>(null);

/** The element in which overlays are drawn. Positions of pop-overs are relative to it. */
export const usePortalLayer = () => useContext(PortalLayer);

const ScreenShown = createContext(true);

/**
 * Whether the screen of the calling component is visible and not covered by another one. What is closed needn't know, and
 * without `isOpen` isn't drawn again whenever its screen is covered.
 */
export const useIsScreenShown = (isOpen = true) => isOpen && use(ScreenShown);

/** Wraps a screen, to hide its dialogs and pop-overs while another screen covers it. They come back with the screen. */
export function ScreenOverlays({ isShown, children }: { isShown: boolean; children?: ReactNode }) {
  const isAroundShown = useIsScreenShown();
  return <ScreenShown value={isAroundShown && isShown}>{children}</ScreenShown>;
}

/** Draws its children, and over them a layer for the content of every `Portal` inside. */
export function PortalHost({ children }: { children?: ReactNode }) {
  const [layer, setLayer] = useState<View | null>(null);
  return (
    <View style={styles.host}>
      <PortalLayer value={layer}>
        <View style={styles.content}>{children}</View>
      </PortalLayer>
      <View ref={setLayer} dataSet={{ aboveScreen: '' }} pointerEvents="box-none" style={styles.layer} />
    </View>
  );
}

/** Draws its children over the whole screen and above all earlier portals. */
export function Portal({ children }: { children?: ReactNode }) {
  const layer = usePortalLayer();
  return layer && createPortal(<Content>{children}</Content>, layer as unknown as Element);
}

function Content({ children }: { children?: ReactNode }) {
  const ref = useRef<View>(null);
  useHiddenWithScreen(ref, useIsScreenShown());
  return (
    <View ref={ref} style={styles.portal} {...stopClicks}>
      {children}
    </View>
  );
}

/** Without this a click in a portal would also press the card or row that contains the portal. */
const stopClicks = { onClick: (event: { stopPropagation(): void }) => event.stopPropagation() };

const styles = StyleSheet.create({
  host: { flex: 1 },
  content: { flex: 1, zIndex: 0 },
  layer: { ...StyleSheet.absoluteFill, zIndex: 1 },
  portal: { display: 'contents' },
});
