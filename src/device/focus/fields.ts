export const isTextField = (element: Element | null) => Boolean(element?.matches('input, textarea'));

/** Whether a text field has the focus, or a dialog or another web page is open that may contain input. */
export const isTyping = () =>
  isTextField(document.activeElement) ||
  // Covered dialogs are still on the page, but invisible.
  [...document.querySelectorAll('[role=dialog], [role=main] iframe')].some(open => open.checkVisibility());

/** Scrolls to the first element that is marked as invalid, after the marks have been drawn. */
export const revealInvalid = () =>
  requestAnimationFrame(() => {
    const marked = document.querySelectorAll('[aria-invalid=true]');
    // Covered screens are still on the page, but invisible.
    const first = [...marked].find(element => element.checkVisibility());
    first?.scrollIntoView({ block: 'center', behavior: 'smooth' });
  });
