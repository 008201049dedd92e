/** Whether a key pressed something last, or a screen reader, and not a finger or the mouse. */
let isByKey = false;

export const wasKeyPressed = () => isByKey;

/** Notes how the user presses things. */
export function watchPresses() {
  const note = (event: Event) => {
    isByKey = event.type === 'keydown';
  };
  // A screen reader presses with a click alone. The clicks of a finger or the mouse are counted, and the app's own aren't
  // trusted.
  const noteClick = ({ detail, isTrusted }: MouseEvent) => {
    isByKey ||= isTrusted && !detail;
  };
  const types = ['keydown', 'pointerdown'];
  for (const type of types) addEventListener(type, note, true);
  addEventListener('click', noteClick, true);
  return () => {
    for (const type of types) removeEventListener(type, note, true);
    removeEventListener('click', noteClick, true);
  };
}
