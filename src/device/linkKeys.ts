/**
 * Lets Enter press everything that is a link, such as a card with buttons of its own. The browser does that only for
 * links with an address.
 */
export function pressLinksByKey() {
  function press(event: KeyboardEvent) {
    const link = event.target as HTMLElement;
    if (event.key !== 'Enter' || !link.matches('[role=link]:not([href])')) return;
    event.stopPropagation();
    if (!event.repeat) link.click();
  }
  addEventListener('keydown', press, true);
  return () => removeEventListener('keydown', press, true);
}
