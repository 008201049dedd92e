import { type RefObject, useLayoutEffect } from 'react';

/** Keeps the text field in a box as high as its text, where the browser doesn't know the style `fieldSizing` for that. */
export function useTextHeight(box: RefObject<unknown>, text: string, isWanted?: boolean) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: each text has a height of its own
  useLayoutEffect(() => {
    if (!isWanted || CSS.supports('field-sizing', 'content')) return;
    const frame = box.current as HTMLElement;
    const field = frame.querySelector('textarea') as HTMLElement;
    function follow() {
      // The box keeps its height meanwhile. Otherwise a list above it would get higher for a moment, and scroll.
      frame.style.height = getComputedStyle(frame).height;
      field.style.height = '0';
      field.style.height = `${field.scrollHeight}px`;
      frame.style.height = '';
    }
    follow();
    addEventListener('resize', follow);
    return () => removeEventListener('resize', follow);
  }, [box, text, isWanted]);
}
