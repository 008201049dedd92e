/**
 * Hears the device's own way back: here the button of the browser, which must never leave the page, for that would end
 * the app. What lies over the screens closes first, as with Escape.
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
    document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
    removeEventListener('keydown', hear);
    if (!isTaken) goBack();
  }
  holdPage();
  addEventListener('popstate', press);
  return () => removeEventListener('popstate', press);
}
