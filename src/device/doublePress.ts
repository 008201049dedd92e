import { isTextField } from './focus/fields';

/** A finger repeats its press within this time, in milliseconds, and within this distance from it. */
const REPEATED = { time: 400, distance: 24 };

/** After this time, in milliseconds, browsers no longer count a press as the second of two. */
const COUNTED = 1000;

/** What a second press would close again, or an answer that it would take back. */
const TURNED = '[aria-expanded], [aria-checked], [aria-selected]';

/**
 * Many users press twice. If the first press has closed a menu or opened a screen, the second would press whatever is
 * there now. It would also close a list again, or take an answer back. In these cases this ignores the second press. A button
 * that gets another meaning needs another `key`, or it is still the pressed one.
 */
export function guardDoublePresses() {
  let pressed: Element | null = null;
  let focused: Element | null = null;
  let isFinger = false;
  let last = { time: -Infinity, x: 0, y: 0 };

  /** Browsers only count the clicks of a mouse well. iPhones count no presses, and Android counts those on other rows, too. */
  function isRepetition({ detail, timeStamp: time, clientX: x, clientY: y }: MouseEvent) {
    if (!isFinger || !detail) return detail > 1;
    const passed = time - last.time;
    const isNear = Math.hypot(x - last.x, y - last.y) < REPEATED.distance;
    last = { time, x, y };
    // If the browser still counts a second press, the first one was in a frame, such as that of a catalogue. The app doesn't
    // hear these.
    if (passed > COUNTED) return detail > 1;
    return passed < REPEATED.time && isNear;
  }

  const notePointer = ({ pointerType }: PointerEvent) => {
    isFinger = pointerType !== 'mouse';
    focused = document.activeElement;
  };
  function press(event: MouseEvent) {
    const target = (event.target as Element).closest('[tabindex]');
    if (isRepetition(event) && (target !== pressed || target?.matches(TURNED))) {
      event.stopPropagation();
      event.preventDefault();
      // The first press may have led to a text field, from which this one has taken the focus.
      if (isTextField(focused) && !isTextField(document.activeElement)) (focused as HTMLElement).focus();
    } else pressed = target;
  }
  addEventListener('pointerdown', notePointer, true);
  addEventListener('click', press, true);
  return () => {
    removeEventListener('pointerdown', notePointer, true);
    removeEventListener('click', press, true);
  };
}

/**
 * A held key presses again and again. By then the focus may have moved, such as from the button that adds a photo to the one
 * that deletes it. From there on this ignores the key until the user lets it go, except in text fields, where it types.
 */
export function ignoreHeldKeys() {
  let hasFocusMoved = false;
  const noteFocus = () => {
    hasFocusMoved = true;
  };
  function hear(event: KeyboardEvent) {
    const { key, repeat, target } = event;
    if (key !== 'Enter' && key !== ' ') return;
    if (!repeat) hasFocusMoved = false;
    else if (hasFocusMoved && !isTextField(target as Element)) {
      event.stopPropagation();
      event.preventDefault();
    }
  }
  addEventListener('focus', noteFocus, true);
  addEventListener('keydown', hear, true);
  return () => {
    removeEventListener('focus', noteFocus, true);
    removeEventListener('keydown', hear, true);
  };
}
