import { isTextField } from './focus/fields';

/** A scanner types its next sign within this time, in milliseconds. */
const NEXT_SIGN = 100;

/**
 * Handheld scanners type the code and then Enter. Outside of text fields this ignores the Enter, and a blank within the
 * code, which would press the focused button or choose the focused entry of a list. Somebody who comes by the arrow keys or
 * Tab can press as quickly as ever.
 */
export function ignoreScannerKeys() {
  /** When the last key typed a sign. */
  let typedAt = -Infinity;
  function hear(event: KeyboardEvent) {
    // When the browser fills in a form, it sends such events without a key.
    const { key = '', timeStamp, target } = event;
    const isPress = key === 'Enter' || key === ' ';
    const isScanned = isPress && timeStamp - typedAt < NEXT_SIGN;
    // Some scanners end with a second Enter.
    typedAt = isScanned || (!isPress && key.length === 1) ? timeStamp : -Infinity;
    if (!isScanned || isTextField(target as Element)) return;
    event.stopImmediatePropagation();
    event.preventDefault();
  }
  addEventListener('keydown', hear, true);
  return () => removeEventListener('keydown', hear, true);
}
