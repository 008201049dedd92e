import { useEffect, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';

interface Props {
  refreshing: boolean;
  onRefresh: () => void;
}

/** How far the finger has to move down, in pixels. */
const ENOUGH = 80;

/**
 * Lets the user pull a list down to read it again. The list takes it as its `refreshControl`, and puts it above its
 * content in the scroller.
 */
export function RefreshControl({ refreshing, onRefresh }: Props) {
  const node = useRef<View>(null);
  const refresh = useRef(onRefresh);
  refresh.current = onRefresh;
  const [pulled, setPulled] = useState(0);

  useEffect(() => {
    const scroller = (node.current as unknown as HTMLElement).parentElement;
    if (!scroller) return;
    /** Where the finger went down, while the list is at its top. */
    let start: number | undefined;
    let distance = 0;

    const pull = (to: number) => {
      distance = to;
      setPulled(to);
    };
    const begin = ({ touches }: TouchEvent) => {
      const isAtTop = scroller.scrollTop <= 0;
      start = isAtTop && touches.length === 1 ? touches[0]?.clientY : undefined;
    };
    const move = (event: TouchEvent) => {
      const moved = (event.touches[0]?.clientY ?? 0) - (start ?? Number.POSITIVE_INFINITY);
      if (moved <= 0 && !distance) return;
      // The browser would reload the whole page.
      event.preventDefault();
      pull(Math.max(0, moved));
    };
    const end = () => {
      if (distance >= ENOUGH) refresh.current();
      start = undefined;
      pull(0);
    };
    const cancel = () => {
      start = undefined;
      pull(0);
    };
    scroller.addEventListener('touchstart', begin, { passive: true });
    scroller.addEventListener('touchmove', move, { passive: false });
    scroller.addEventListener('touchend', end);
    scroller.addEventListener('touchcancel', cancel);
    return () => {
      scroller.removeEventListener('touchstart', begin);
      scroller.removeEventListener('touchmove', move);
      scroller.removeEventListener('touchend', end);
      scroller.removeEventListener('touchcancel', cancel);
    };
  }, []);

  const room = Math.min(pulled, ENOUGH) / 2;
  return (
    <View ref={node} style={[styles.spinner, { height: refreshing ? ENOUGH / 2 : room }]}>
      {(refreshing || room > 0) && <ActivityIndicator animating={refreshing || pulled >= ENOUGH} />}
    </View>
  );
}

const styles = StyleSheet.create({
  spinner: { justifyContent: 'center', overflow: 'hidden' },
});
