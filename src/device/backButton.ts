/** How many presses of the button in a row can't leave the page, however fast they are. */
const SPARE = 4;

/** How many of its entries in the browser's history the page has below it. It still knows that after a reload. */
const countBelow = () => Number(history.state) || 0;

/** Whether a foreign page inside the app may have added entries of its own since the last one of the app. */
let hasForeign = false;

/**
 * Call this after a page inside the app has loaded. Some browsers keep the entries of such a page when it is closed, and
 * the back button would do nothing once for each of them. So the app adds another one of its own above them.
 */
export function noteForeignEntry() {
  hasForeign = true;
}

/**
 * Calls `goBack` when the user presses the device's back button. Here this is the browser's button, which must not
 * leave the page, since that would end the app. An open dialog or menu closes first, as with Escape.
 *
 * So the page has several entries in the browser's history, and stands on the last one. The button leads to the one
 * before, and the page returns at once. While the page is busy, the user may press again before it could return.
 * Browsers skip entries on which nobody has pressed anything. So each of the user's first presses adds one.
 */
export function watchBackButton(goBack: () => void) {
  let last = countBelow();
  function hold() {
    if (countBelow() >= SPARE && !hasForeign) return;
    hasForeign = false;
    last = countBelow() + 1;
    history.pushState(last, '');
  }
  function move() {
    if (countBelow() < last) history.forward();
    else press();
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
  // Somebody who types and confirms with Enter never clicks.
  addEventListener('click', hold, true);
  addEventListener('input', hold, true);
  addEventListener('popstate', move);
  return () => {
    removeEventListener('click', hold, true);
    removeEventListener('input', hold, true);
    removeEventListener('popstate', move);
  };
}
