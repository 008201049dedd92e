export const focusFirstOption = (inside: unknown) =>
  (inside as Element | null)?.querySelector<HTMLElement>('[role=option]')?.focus();

const LISTS = '[role=listbox], [role=tree], [role=menu], [data-columns]';
const ITEMS = '[role=option], [role=treeitem], [role=menuitem], [data-columns] button';

/** The day that gets the focus first: the chosen one, today or the first one. */
const entrances = ['[aria-pressed=true]', '[aria-current]:enabled', ':enabled'];

/** By how many rows and columns each key moves. */
const steps: Record<string, [number, number]> = {
  ArrowUp: [-1, 0],
  ArrowDown: [1, 0],
  ArrowLeft: [0, -1],
  ArrowRight: [0, 1],
};

/** The chosen or first option of the list beside this one, as the minutes stand beside the hours. */
function findBeside(list: HTMLElement, step: number) {
  const lists = [...(list.closest('[role=dialog]')?.querySelectorAll('[role=listbox]') ?? [])];
  const other = lists.includes(list) ? lists[lists.indexOf(list) + step] : undefined;
  return other?.querySelector<HTMLElement>('[aria-selected=true]') ?? other?.querySelector('[role=option]');
}

/**
 * In a tree, the right arrow key opens a group, or leads to the first entry of an open one. The left one closes an open
 * group, and leads from all else to the group above.
 */
function walkInTree(entries: HTMLElement[], entry: HTMLElement, step: number) {
  const place = entries.indexOf(entry);
  const isAbove = ({ ariaLevel }: Element) => Number(ariaLevel) < Number(entry.ariaLevel);
  if (entry.ariaExpanded === String(step < 0)) entry.click();
  else if (step < 0) entries.slice(0, place).findLast(isAbove)?.focus();
  else if (entry.ariaExpanded) entries[place + 1]?.focus();
}

/**
 * Lets the arrow keys move the focus through the options of a list, the entries of a tree, the actions of a menu and the days
 * of a calendar. An element with several buttons in a row says how many: `data-columns`.
 */
export function walkByArrows() {
  function walk(event: KeyboardEvent) {
    const [rows, cells] = steps[event.key] ?? [0, 0];
    const target = event.target as Element;
    // In a dialog that has just opened, the first arrow key moves the focus into its list.
    const list =
      target.closest<HTMLElement>(LISTS) ??
      (target.role === 'dialog' && target.querySelector<HTMLElement>(LISTS));
    if (!list) return;
    const columns = Number(list.dataset.columns);
    const beside = !columns && cells ? findBeside(list, cells) : undefined;
    const step = columns ? rows * columns + cells : rows;
    const isInTree = Boolean(cells) && target.role === 'treeitem';
    if (!step && !beside && !isInTree) return;
    event.preventDefault();
    if (beside) return beside.focus();
    const items = [...list.querySelectorAll<HTMLElement>(ITEMS)];
    if (isInTree) return walkInTree(items, target as HTMLElement, cells);
    const place = items.indexOf(document.activeElement as HTMLElement);
    const isEntering = columns && place < 0;
    const next = isEntering
      ? entrances.map(entrance => list.querySelector<HTMLElement>(entrance)).find(Boolean)
      : items[place + step];
    next?.focus();
  }
  addEventListener('keydown', walk);
  return () => removeEventListener('keydown', walk);
}
