/**
 * Many users press twice. If the first press has closed a menu or opened a screen, the second would press whatever is
 * there now, or close a list again. In these cases this ignores the second press.
 */
export function guardDoublePresses() {
  let pressed: Element | null = null;
  function press(event: MouseEvent) {
    const target = (event.target as Element).closest('[tabindex]');
    if (event.detail > 1 && (target !== pressed || target?.hasAttribute('aria-expanded'))) {
      event.stopPropagation();
      event.preventDefault();
    } else pressed = target;
  }
  addEventListener('click', press, true);
  return () => removeEventListener('click', press, true);
}
