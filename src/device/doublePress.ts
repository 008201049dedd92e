/**
 * Many press twice to be sure. When the first press has closed a menu or opened a screen, the second one would hit
 * whatever lies there now, and a list that has just opened would close again: then only the first one counts.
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
