import { type RefObject, useLayoutEffect } from 'react';

/** Keeps the text field in a box as high as its text, where the browser doesn't know the style `fieldSizing` for that. */
export function useTextHeight(box: RefObject<unknown>, text: string, isWanted?: boolean) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: each text has a height of its own
  useLayoutEffect(() => {
    if (!isWanted || CSS.supports('field-sizing', 'content')) return;
    const field = (box.current as Element).querySelector('textarea') as HTMLElement;
    function follow() {
      field.style.height = '0';
      field.style.height = `${field.scrollHeight}px`;
    }
    follow();
    addEventListener('resize', follow);
    return () => removeEventListener('resize', follow);
  }, [box, text, isWanted]);
}
