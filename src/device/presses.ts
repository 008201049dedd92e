import { isWaiting } from '~/platform';
import { isTextField } from './focus/fields';

/** Whether a key pressed something last, or a screen reader, and not a finger or the mouse. */
let isByKey = false;

export const wasKeyPressed = () => isByKey;

/**
 * Whether a key only types in a text field, as those of a keyboard on the screen do. In a field of several lines Enter does, too.
 */
function isTyped({ key, target }: KeyboardEvent) {
  const field = target as Element;
  const isOtherLine = key === 'Enter' && field.matches('textarea');
  return isTextField(field) && (isOtherLine || !['Tab', 'Enter', 'Escape'].includes(key));
}

/**
 * Whether a key or a screen reader has made a click. Browsers count the clicks of a finger or the mouse, but not those of a key,
 * and Safari none of a screen reader. In Chromium a screen reader clicks while the button of the mouse is still held, and in
 * Firefox without a pointer.
 */
const isByScreenReader = ({ detail, buttons, pointerType }: PointerEvent) =>
  !detail || buttons > 0 || pointerType === '';

/** Notes how the user presses things, and marks what is being pressed. */
export function watchPresses() {
  const stop = new AbortController();
  const listen = <Type extends keyof WindowEventMap>(
    types: Type[],
    hear: (event: WindowEventMap[Type]) => void,
  ) => {
    for (const type of types) addEventListener(type, hear, { capture: true, signal: stop.signal });
  };
  listen(['pointerdown'], () => {
    isByKey = false;
  });
  // The app's own keys and clicks aren't trusted, such as the Escape for the device's back button.
  listen(['keydown'], event => {
    isByKey ||= event.isTrusted && !isTyped(event);
  });
  listen(['click'], event => {
    isByKey ||= event.isTrusted && isByScreenReader(event);
  });

  listen(['pointerdown'], ({ target }) => markPressed(target as Element));
  listen(['pointerup'], () => unmarkLater());
  // The press has become a scroll or a drag.
  listen(['pointercancel', 'scroll', 'dragstart'], () => unmark());
  return () => stop.abort();
}

const BUTTONS = [
  'button',
  'link',
  'tab',
  'menuitem',
  'option',
  'treeitem',
  'checkbox',
  'radio',
  'switch',
  'combobox',
];
/** Screen readers have no use for some of what can be pressed, such as the text beside a round button. */
const pressable = [...BUTTONS.map(role => `[role=${role}]`), '[data-pressable]'].join();

let pressed: Element | null = null;

/**
 * Marks the innermost button, so that one in a card doesn't press the card. `look.css` has the look. A text field shows by
 * its frame that it has been pressed.
 */
function markPressed(target: Element) {
  unmark();
  if (!target.matches('input, textarea')) pressed = target.closest(pressable);
  pressed?.setAttribute('data-pressed', '');
}

function unmark() {
  pressed?.removeAttribute('data-pressed');
  pressed = null;
}

/** In milliseconds. */
const SHORTEST = 150;
const LONGEST = 2000;

/**
 * Most presses open a screen, and some ask the device before. Until something new is there, the button still looks pressed.
 * One that opens nothing asks nothing either, and so looks pressed only for a moment.
 */
function unmarkLater() {
  const released = pressed;
  if (!released) return;
  let isAnswered = false;
  const answers = new MutationObserver(changes => {
    isAnswered ||= changes.some(({ addedNodes }) => addedNodes.length);
  });
  answers.observe(document.body, { childList: true, subtree: true });
  const start = performance.now();
  const look = () => {
    const isLate = performance.now() - start > LONGEST;
    if (released === pressed && isWaiting() && !isAnswered && !isLate) return setTimeout(look, 50);
    answers.disconnect();
    if (released === pressed) unmark();
  };
  setTimeout(look, SHORTEST);
}
