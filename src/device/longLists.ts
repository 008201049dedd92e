import { reveal } from './keyboard';

const LISTS = '[role="listbox"], [data-shows-more]';

/**
 * A list fades over the height of a row. Any less could fall into the gap between two rows, where nobody would see it. If some
 * rows are further apart, `data-shows-more` names the height.
 */
const LENGTH = 48;

/** How much of a row is left at the very edge, so that it can still be read. */
const FAINT = 'rgb(0 0 0 / 20%)';

/** Lets a list that is longer than its box fade towards each edge behind which there is more. */
function fade(list: HTMLElement) {
  const { scrollTop, clientHeight, scrollHeight, offsetWidth, clientWidth } = list;
  const longest = Math.min(Number(list.dataset.showsMore) || LENGTH, clientHeight / 4);
  const above = Math.min(longest, scrollTop);
  const below = Math.min(longest, scrollHeight - clientHeight - scrollTop);
  const rows = `linear-gradient(${FAINT}, black ${above}px calc(100% - ${below}px), ${FAINT}) no-repeat`;
  // A scrollbar beside the rows stays whole.
  const scrollbar = `linear-gradient(black, black) right / ${offsetWidth - clientWidth}px no-repeat`;
  list.style.mask = above > 0 || below > 0 ? `${rows}, ${scrollbar}` : '';
}

/** Keeps the edges of all lists up to date: of new ones, and whenever one is scrolled or grows. */
export function fadeLongLists() {
  const sizes = new ResizeObserver(entries => {
    for (const { target } of entries) fade(target.closest(LISTS) as HTMLElement);
  });
  /** Every list begins an animation when it appears, since no other event tells of that. */
  function greet({ animationName, target }: AnimationEvent) {
    if (animationName !== 'list-appears') return;
    const list = target as Element;
    for (const part of [list, ...list.children]) sizes.observe(part);
  }
  function follow({ target }: Event) {
    if (target instanceof HTMLElement && target.matches(LISTS)) fade(target);
  }
  /** Firefox leaves what gets the focus by a key in its place as long as only half of it fades. */
  function uncover({ target }: Event) {
    if (target instanceof Element && target.matches(`:is(${LISTS}) :focus-visible`)) reveal(target);
  }
  addEventListener('animationstart', greet);
  addEventListener('scroll', follow, true);
  addEventListener('focusin', uncover);
  return () => {
    sizes.disconnect();
    removeEventListener('animationstart', greet);
    removeEventListener('scroll', follow, true);
    removeEventListener('focusin', uncover);
  };
}
