export const focusFirstOption = (inside: unknown) =>
  (inside as Element | null)?.querySelector<HTMLElement>('[role=option]')?.focus();

const LISTS = '[role=listbox], [role=menu], [data-columns]';
const ITEMS = '[role=option], [role=menuitem], [data-columns] button';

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
 * Lets the arrow keys move the focus through the options of a list, the actions of a menu and the days of a calendar. An
 * element with several buttons in a row says how many: `data-columns`.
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
    if (!step && !beside) return;
    event.preventDefault();
    if (beside) return beside.focus();
    const items = [...list.querySelectorAll<HTMLElement>(ITEMS)];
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
