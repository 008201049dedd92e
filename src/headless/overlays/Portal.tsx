import { createContext, type ReactNode, useContext, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { createPortal } from '~/device/portal';

const PortalLayer = createContext<View | null>(null);

/** The layer in which overlays lie; what stands beside an element is placed against it. */
export const usePortalLayer = () => useContext(PortalLayer);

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
  if (!layer) return null;
  return createPortal(
    <View style={styles.portal} {...stopClicks}>
      {children}
    </View>,
    layer as unknown as Element,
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
