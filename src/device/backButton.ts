/** The state of the history entry on which the page stands. It is still there after a reload. */
const HELD = 'held';

/**
 * Calls `goBack` when the user presses the device's back button. Here this is the browser's button, which must not
 * leave the page, since that would end the app. An open dialog or menu closes first, as with Escape.
 *
 * So the page stands on a second entry of the browser's history. The button leads to the first one, and the page returns
 * at once. Browsers skip entries that a page has added while nobody pressed anything. So it adds this one at the user's
 * first press, and never another.
 */
export function watchBackButton(goBack: () => void) {
  const isHeld = () => history.state === HELD;
  function hold() {
    if (!isHeld()) history.pushState(HELD, '');
  }
  function move() {
    // Only after the return, since a second press of the button would leave the page until then.
    if (isHeld()) press();
    else history.forward();
  }
  function press() {
    let isTaken = true;
    const hear = () => {
      isTaken = false;
    };
    addEventListener('keydown', hear);
    // Not from the focused element, since text fields don't pass keys on.
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
    removeEventListener('keydown', hear);
    if (!isTaken) goBack();
  }
  addEventListener('click', hold, true);
  addEventListener('popstate', move);
  return () => {
    removeEventListener('click', hold, true);
    removeEventListener('popstate', move);
  };
}
