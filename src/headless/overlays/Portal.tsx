import { createContext, type ReactNode, use, useContext, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { createPortal, useHiddenWithScreen } from '~/device/portal';

const PortalLayer = createContext<View | null>(null);

/** The layer in which overlays lie; what stands beside an element is placed against it. */
export const usePortalLayer = () => useContext(PortalLayer);

const ScreenShown = createContext(true);

/** Whether the calling component's screen shows, and nothing lies over it. */
export const useIsScreenShown = () => use(ScreenShown);

/** Stands around a screen. What the screen has opened hides while another one covers it, and comes back with it. */
export function ScreenOverlays({ isShown, children }: { isShown: boolean; children?: ReactNode }) {
  const isAroundShown = useIsScreenShown();
  return <ScreenShown value={isAroundShown && isShown}>{children}</ScreenShown>;
}

/** Holds a layer over its children in which every `Portal` below it draws. */
export function PortalHost({ children }: { children?: ReactNode }) {
  const [layer, setLayer] = useState<View | null>(null);
  return (
    <View style={styles.host}>
      <PortalLayer value={layer}>
        <View style={styles.content}>{children}</View>
      </PortalLayer>
      <View ref={setLayer} pointerEvents="box-none" style={styles.layer} />
    </View>
  );
}

/** Draws its children over the whole screen, above what other portals drew before. */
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

/** A click in a portal is none on the card or row that the portal stands in. */
const stopClicks = { onClick: (event: { stopPropagation(): void }) => event.stopPropagation() };

const styles = StyleSheet.create({
  host: { flex: 1 },
  content: { flex: 1, zIndex: 0 },
  layer: { ...StyleSheet.absoluteFillObject, zIndex: 1 },
  portal: { display: 'contents' },
});
