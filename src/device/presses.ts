/** Whether a key pressed something last, or a screen reader, and not a finger or the mouse. */
let isByKey = false;

export const wasKeyPressed = () => isByKey;

/** Notes how the user presses things, and marks what is being pressed. */
export function watchPresses() {
  const stop = new AbortController();
  const listen = <Type extends keyof WindowEventMap>(
    types: Type[],
    hear: (event: WindowEventMap[Type]) => void,
  ) => {
    for (const type of types) addEventListener(type, hear, { capture: true, signal: stop.signal });
  };
  listen(['keydown', 'pointerdown'], ({ type }) => {
    isByKey = type === 'keydown';
  });
  // A screen reader presses with a click alone. The clicks of a finger or the mouse are counted, and the app's own aren't
  // trusted.
  listen(['click'], ({ detail, isTrusted }) => {
    isByKey ||= isTrusted && !detail;
  });

  listen(['pointerdown'], ({ target }) => markPressed(target as Element));
  listen(['pointerup'], () => unmarkLater());
  // The press has become a scroll or a drag.
  listen(['pointercancel', 'scroll', 'dragstart'], () => unmark());
  return () => stop.abort();
}

const BUTTONS = ['button', 'link', 'tab', 'menuitem', 'option', 'checkbox', 'radio', 'switch', 'combobox'];
const pressable = BUTTONS.map(role => `[role=${role}]`).join();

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

/** Most presses open a screen. Until it is there, its button still looks pressed. */
function unmarkLater() {
  const released = pressed;
  setTimeout(() => released === pressed && unmark(), 150);
}
