const LISTS = '[role="listbox"], [data-shows-more]';

/** Marks a list that is longer than its box with the edges behind which there is more. `look.css` draws arrows there. */
function mark(list: Element) {
  const { scrollTop, clientHeight, scrollHeight } = list;
  list.toggleAttribute('data-more-above', scrollTop > 0);
  // Zoomed pages scroll by parts of a pixel.
  list.toggleAttribute('data-more-below', scrollTop + clientHeight < scrollHeight - 1);
}

/** Keeps the marks of all lists up to date: of new ones, and whenever one is scrolled or grows. */
export function markLongLists() {
  const sizes = new ResizeObserver(entries => {
    for (const { target } of entries) mark(target.closest(LISTS) as Element);
  });
  /** Every list begins an animation when it appears, since no other event tells of that. */
  function greet({ animationName, target }: AnimationEvent) {
    if (animationName !== 'list-appears') return;
    const list = target as Element;
    for (const part of [list, ...list.children]) sizes.observe(part);
  }
  function follow({ target }: Event) {
    if (target instanceof Element && target.matches(LISTS)) mark(target);
  }
  addEventListener('animationstart', greet);
  addEventListener('scroll', follow, true);
  return () => {
    sizes.disconnect();
    removeEventListener('animationstart', greet);
    removeEventListener('scroll', follow, true);
  };
}
