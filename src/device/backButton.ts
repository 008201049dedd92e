/**
 * Calls `goBack` when the user presses the device's back button. Here this is the browser's button, which must not
 * leave the page, since that would end the app. An open dialog or menu closes first, as with Escape.
 */
export function watchBackButton(goBack: () => void) {
  const holdPage = () => history.pushState(null, '');
  function press() {
    holdPage();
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
  holdPage();
  addEventListener('popstate', press);
  return () => removeEventListener('popstate', press);
}
