import type { Page } from 'playwright-core';

/** The windows of each device. Held sideways, a phone leaves little room, and so does a small tablet. */
const windows = {
  phone: [
    { width: 844, height: 390 },
    { width: 390, height: 844 },
  ],
  tablet: [
    { width: 1024, height: 600 },
    { width: 1280, height: 800 },
  ],
};

/** Finds controls and texts that nobody can bring fully into view, also in other windows and with large texts. */
export async function findOutOfReach(page: Page, device: keyof typeof windows): Promise<string[]> {
  const found: string[] = [];
  // An open menu or list would close when the element that opened it moves.
  if (await page.locator('[role=menu], [role=listbox], [role=tree]').filter({ visible: true }).count())
    return found;
  for (const { width, height } of windows[device]) {
    await page.setViewportSize({ width, height });
    for (const size of ['100%', '200%']) {
      const hidden = await page.evaluate(findHidden, size);
      found.push(...hidden.map(fault => `${width} x ${height}, texts at ${size}: ${fault}`));
    }
  }
  return found;
}

const findHidden = async (textSize: string) => {
  const CONTROLS = 'button, input, textarea, [role=button], [role=link], [role=tab], [role=combobox]';
  // Messages go by themselves, and maps can be moved.
  const LEFT_OUT = '[inert], [aria-hidden=true], [role=alert], .leaflet-container';
  const wait = () => new Promise(resolve => setTimeout(resolve, 50));
  const { style } = document.documentElement;
  style.setProperty('text-size-adjust', textSize);
  await wait();
  const canScroll = (box: Element) =>
    box.scrollHeight > box.clientHeight + 1 && /auto|scroll/.test(getComputedStyle(box).overflowY);
  // Nobody can scroll what lies below a dialog.
  const lists = [...document.querySelectorAll(':not([inert], [inert] *)')].filter(canScroll);
  const places = lists.map(({ scrollTop }) => scrollTop);
  const scroll = (getPlace: (list: Element, index: number) => number) => {
    for (const [index, list] of lists.entries()) list.scrollTop = getPlace(list, index);
    return wait();
  };
  /** A list of messages begins at its lower end, and is drawn upside down for that. */
  const isInverted = (list: Element) => getComputedStyle(list).transform.endsWith('-1, 0, 0)');
  const toStart = (list: Element) => (isInverted(list) ? list.scrollHeight : 0);
  const toEnd = (list: Element) => (isInverted(list) ? 0 : list.scrollHeight);

  /** The visible part of an element: of a text, its letters. */
  function toEdges(element: Element) {
    const { left, right, top, bottom } = element.getBoundingClientRect();
    if (!element.matches('[dir=auto]:not(input, textarea)')) return { left, right, top, bottom };
    const range = document.createRange();
    range.selectNodeContents(element);
    const letters = range.getBoundingClientRect();
    return {
      left: Math.max(left, letters.left),
      right: Math.min(right, letters.right),
      top: Math.max(top, letters.top),
      bottom: Math.min(bottom, letters.bottom),
    };
  }

  const isOpaque = (element: Element) => !/^rgba.*, 0\)$/.test(getComputedStyle(element).backgroundColor);

  /** What hides an element at a point of the window. */
  function findCover(element: Element, x: number, y: number) {
    if (x < 0 || y < 0 || x > innerWidth || y > innerHeight) return 'the edge of the window';
    for (let box = element.parentElement; box; box = box.parentElement) {
      const { left, right, top, bottom } = box.getBoundingClientRect();
      const { overflowX } = getComputedStyle(box);
      const isBeside = x < left || x > right;
      if (isBeside && /auto|scroll/.test(overflowX)) return;
      if (overflowX !== 'visible' && (isBeside || y < top || y > bottom)) return 'the edge of its box';
    }
    const hits = document.elementsFromPoint(x, y);
    const place = hits.findIndex(hit => hit.contains(element) || element.contains(hit));
    const above = hits.slice(0, place);
    const cover = above.find(isOpaque);
    // What a dialog or menu darkens can be reached when that is closed.
    const isDarkened = above.some(hit => hit.matches('[aria-hidden=true][tabindex="-1"]'));
    return !isDarkened && cover
      ? cover.ariaLabel || cover.textContent || cover.outerHTML.slice(0, 200)
      : undefined;
  }

  const shown = () =>
    [...document.querySelectorAll<HTMLElement>(`[dir=auto], ${CONTROLS}`)].filter(
      element => element.checkVisibility() && !element.closest(LEFT_OUT),
    );
  /** In a list that was scrolled to one end, only what lies there can't be moved any further. */
  const findAt = (end: 'top' | 'bottom') =>
    shown().flatMap(element => {
      const { left, right, top, bottom } = toEdges(element);
      const height = bottom - top;
      if (right - left < 4 || height < 4) return [];
      const canMove = lists.some(list => {
        if (list === element || !list.contains(element)) return false;
        const box = list.getBoundingClientRect();
        const middle = (box.top + box.bottom) / 2;
        return end === 'top' ? top > middle : bottom < middle;
      });
      if (canMove) return [];
      // The outermost points are only room around the letters, or for a finger.
      const [edge, near] = [Math.min(12, height / 4), Math.min(20, height / 2)].map(inside =>
        end === 'top' ? top + inside : bottom - inside,
      ) as [number, number];
      // Labels let presses through, and the browser would find nothing at their place.
      element.style.setProperty('pointer-events', 'auto', 'important');
      // Round buttons have nothing at their corners.
      const cover =
        findCover(element, (left + right) / 2, edge) ??
        findCover(element, left + 4, near) ??
        findCover(element, right - 4, near);
      element.style.removeProperty('pointer-events');
      const name = element.ariaLabel || element.textContent || (element as HTMLInputElement).value;
      return cover ? [`"${name}" lies behind ${cover}`] : [];
    });

  await scroll(toStart);
  const above = findAt('top');
  // A long list draws its last rows when it gets there.
  const isAtEnd = (list: Element) =>
    isInverted(list) || list.scrollTop + list.clientHeight > list.scrollHeight - 2;
  for (let times = 0; times < 20 && (!times || !lists.every(isAtEnd)); times++) await scroll(toEnd);
  const below = findAt('bottom');
  await scroll((_, index) => places[index] ?? 0);
  style.removeProperty('text-size-adjust');
  return [...new Set([...above, ...below])];
};
