import { type RefObject, useEffect, useRef } from 'react';
import type { ScrollView, View } from 'react-native';

/**
 * Keeps the place of a list while something above it appears or grows. Not every browser does so by itself, and none does
 * while the list glides to an entry. The answered function scrolls to an entry: it glides or jumps there.
 */
export function useScrollPlace(ref: RefObject<ScrollView | null>) {
  const place = useRef<{ goTo(entry: HTMLElement, glides: boolean): void }>(undefined);
  useEffect(() => {
    const list: HTMLElement = ref.current?.getScrollableNode();
    const content: HTMLElement = ref.current?.getInnerViewNode();
    // Otherwise the browser would move the list a second time.
    list.style.overflowAnchor = 'none';
    /** The first entry in sight, and where it was in the content. */
    let first: HTMLElement | undefined;
    let top = 0;
    /** The entry to which the list was scrolled last, and where it was then. It stays at the top until the user scrolls on. */
    let goal: HTMLElement | undefined;
    let goalTop = 0;
    let isGliding = false;

    const note = () => {
      const entries = Array.from(content.children) as HTMLElement[];
      first = entries.find(({ offsetTop, offsetHeight }) => offsetTop + offsetHeight > list.scrollTop);
      top = first?.offsetTop ?? 0;
    };
    const scrollToGoal = () => {
      goalTop = goal?.offsetTop ?? 0;
      list.scroll({ top: goalTop, behavior: isGliding ? 'smooth' : 'instant' });
    };
    const keep = () => {
      // While another screen covers the list, it can't glide. It is at its goal when it shows again.
      if (!list.clientHeight) isGliding = false;
      const shift = first?.isConnected ? first.offsetTop - top : 0;
      if (shift && (isGliding || !goal)) list.scrollTop += shift;
      // What lies between the first entry in sight and the goal can grow or shrink, too.
      const hasMoved = shift || (goal?.isConnected && goal.offsetTop !== goalTop);
      // WebKit ends a glide when the list becomes shorter than where it is, as when all days but the pressed one disappear.
      const isStopped = goal?.isConnected && first?.isConnected === false;
      if (goal && (hasMoved || isStopped || !isGliding)) scrollToGoal();
      note();
    };
    place.current = {
      goTo(entry, glides) {
        goal = entry;
        isGliding = glides;
        scrollToGoal();
        note();
      },
    };

    const stop = new AbortController();
    const listen = (types: string[], hear: () => void) => {
      for (const type of types) list.addEventListener(type, hear, { signal: stop.signal, passive: true });
    };
    // Growth can be heard of late. Without any, it is the user who scrolls, perhaps with a screen reader.
    listen(['scroll'], () => (first?.offsetTop === top ? note() : keep()));
    listen(['wheel', 'touchstart', 'mousedown', 'keydown'], () => {
      goal = undefined;
      isGliding = false;
    });
    const growth = new ResizeObserver(keep);
    growth.observe(content);
    return () => {
      stop.abort();
      growth.disconnect();
    };
  }, [ref]);
  return (entry: View, glides: boolean) => place.current?.goTo(entry as unknown as HTMLElement, glides);
}

/** How much of its content lies below the lower edge of a list that hasn't been scrolled yet. */
export function getHeightBelow(ref: ScrollView | null): number {
  const list: HTMLElement | undefined = ref?.getScrollableNode();
  return list ? list.scrollHeight - list.clientHeight : 0;
}

/** The places of the entries that are in sight once a list is scrolled to one of them, or to its beginning. */
export function findInSight(ref: ScrollView | null, goal: View | null): number[] {
  if (!ref) return [];
  const { scrollHeight, clientHeight }: HTMLElement = ref.getScrollableNode();
  const entries = Array.from(ref.getInnerViewNode().children) as HTMLElement[];
  const top = Math.min((goal as HTMLElement | null)?.offsetTop ?? 0, scrollHeight - clientHeight);
  return entries.flatMap(({ offsetTop, offsetHeight }, place) =>
    offsetTop < top + clientHeight && offsetTop + offsetHeight > top ? place : [],
  );
}
