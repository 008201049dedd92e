import { type ReactNode, useEffect, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';

interface Props {
  refreshing: boolean;
  onRefresh: () => void;
  /** The list's scroller, given by the list. */
  children?: ReactNode;
}

/** How far the finger has to move down, in pixels. */
const ENOUGH = 80;

/** Lets the user pull a list down to read it again. The list takes it as its `refreshControl`. */
export function RefreshControl({ refreshing, onRefresh, children }: Props) {
  const node = useRef<View>(null);
  const refresh = useRef(onRefresh);
  refresh.current = onRefresh;
  const [pulled, setPulled] = useState(0);

  useEffect(() => {
    const element = node.current as unknown as HTMLElement;
    /** Where the finger went down, while the list is at its top. */
    let start: number | undefined;
    let distance = 0;

    const pull = (to: number) => {
      distance = to;
      setPulled(to);
    };
    const begin = ({ touches }: TouchEvent) => {
      const isAtTop = (element.lastElementChild?.scrollTop ?? 0) <= 0;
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
    element.addEventListener('touchstart', begin, { passive: true });
    element.addEventListener('touchmove', move, { passive: false });
    element.addEventListener('touchend', end);
    element.addEventListener('touchcancel', cancel);
    return () => {
      element.removeEventListener('touchstart', begin);
      element.removeEventListener('touchmove', move);
      element.removeEventListener('touchend', end);
      element.removeEventListener('touchcancel', cancel);
    };
  }, []);

  const room = Math.min(pulled, ENOUGH) / 2;
  return (
    <View ref={node} style={styles.frame}>
      <View style={[styles.spinner, { height: refreshing ? ENOUGH / 2 : room }]}>
        {(refreshing || room > 0) && <ActivityIndicator animating={refreshing || pulled >= ENOUGH} />}
      </View>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { flexGrow: 1, flexShrink: 1, overflow: 'hidden' },
  spinner: { justifyContent: 'center', overflow: 'hidden' },
});
