import { type RefObject, useEffect } from 'react';
import type { View } from 'react-native';

/** What stays free below a dialog, if it has the room. */
const MARGIN = 10;

/**
 * Keeps the top of a dialog in place when an error or a further field changes its height. Otherwise all fields would move,
 * since a dialog stands in the middle of its layer. It begins with the first press or key: before that, the dialog's content
 * may still be loading.
 */
export function useSteadyTop(ref: RefObject<View | null>) {
  useEffect(() => {
    const dialog = ref.current as unknown as HTMLElement;
    const layer = dialog.parentElement as HTMLElement;
    let top: number | undefined;
    let width = layer.clientWidth;
    const hold = () => {
      top ??= dialog.offsetTop;
    };
    const place = new ResizeObserver(() => {
      // Another screen hides the dialog.
      if (!layer.clientWidth) return;
      // After the device was turned, the dialog stands in the middle again.
      if (layer.clientWidth !== width) top = undefined;
      width = layer.clientWidth;
      dialog.style.top = '';
      if (top === undefined) return;
      const middle = dialog.offsetTop;
      const lowest = 2 * middle - Math.min(middle, MARGIN);
      dialog.style.top = `${Math.min(top, lowest) - middle}px`;
    });
    place.observe(dialog);
    place.observe(layer);
    for (const type of ['pointerdown', 'keydown']) dialog.addEventListener(type, hold, { capture: true });
    return () => place.disconnect();
  }, [ref]);
}
