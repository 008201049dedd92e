import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';

interface Props {
  refreshing: boolean;
  onRefresh: () => void;
  /** Colour of the spinner. */
  color: string;
}

/** How far the finger has to move down, in pixels. */
const ENOUGH = 80;
const SIZE = 36;
const GAP = 10;

/**
 * Lets the user pull down at the top of a list to read it again. The list takes this as its `refreshControl`, and puts it
 * above its content in the scroller. It takes no room there: the list stays where it is, and the spinner lies over it.
 */
export function RefreshControl({ refreshing, onRefresh, color }: Props) {
  const node = useRef<View>(null);
  const refresh = useEffectEvent(onRefresh);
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
      // The browser would pull the whole list along.
      event.preventDefault();
      pull(Math.max(0, moved));
    };
    const end = () => {
      if (distance >= ENOUGH) refresh();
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

  const way = refreshing ? 1 : Math.min(pulled / ENOUGH, 1);
  return (
    <View ref={node} style={styles.place}>
      {way > 0 && (
        <ActivityIndicator
          aria-hidden
          animating={way === 1}
          hidesWhenStopped={false}
          color={color}
          style={[styles.spinner, { top: way * (SIZE + GAP) - SIZE }]}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  /** Stays at the top of the visible part. */
  place: { position: 'sticky' as 'relative', top: 0, zIndex: 1, pointerEvents: 'none' },
  spinner: {
    position: 'absolute',
    alignSelf: 'center',
    width: SIZE,
    height: SIZE,
    borderRadius: SIZE / 2,
    backgroundColor: 'white',
    boxShadow: '0 1px 4px rgba(0, 0, 0, 0.3)',
  },
});
