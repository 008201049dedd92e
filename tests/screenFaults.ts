import axe, { type AxeResults } from 'axe-core';
import type { Page } from 'playwright-core';

/** Colours of texts and their backgrounds that the app's design requires, although their contrast is too low. */
const prescribed = [
  '#4bc676 on #dbf4e4',
  '#ffffff on #f44336',
  '#9e9e9e on #ffffff',
  '#4bc676 on #ffffff',
  '#ffffff on #4bc676',
];

/** Finds faults because of which people can't read or use the open screen. */
export async function findFaults(page: Page): Promise<string[]> {
  for (const frame of page.frames()) await frame.evaluate(axe.source);
  const { violations } = await page.evaluate<AxeResults>('axe.run({ resultTypes: ["violations"] })');
  const found = violations.flatMap(({ id, nodes }) =>
    nodes.flatMap(({ html, any: [check] }) => {
      const colours = id === 'color-contrast' && `${check?.data.fgColor} on ${check?.data.bgColor}`;
      return prescribed.includes(String(colours)) ? [] : `${id}: ${colours || html}`;
    }),
  );
  const corrected = await page
    .locator('input:is([type=text], :not([type])):not([autocorrect=off])')
    .evaluateAll(fields => fields.map(({ outerHTML }) => outerHTML));
  const cut = await page.evaluate(findCutTexts);
  const covered = await page.evaluate(findCoveredButtons);
  return [
    ...found,
    ...corrected.map(field => `lets the keyboard correct keys and names: ${field}`),
    ...cut.map(text => `runs out of its box: ${text}`),
    ...covered.map(pair => `covered while texts are large: ${pair}`),
  ];
}

/** Texts that are cut off at the edge of their box or of the screen, unless they end with an ellipsis. */
const findCutTexts = () =>
  [...document.querySelectorAll('[dir=auto]')]
    .filter(text => {
      const range = document.createRange();
      range.selectNodeContents(text);
      const { right, width } = range.getBoundingClientRect();
      for (let box: Element | null = text; box && width; box = box.parentElement) {
        const { textOverflow, webkitLineClamp, overflowX } = getComputedStyle(box);
        if (textOverflow === 'ellipsis' || webkitLineClamp !== 'none' || overflowX === 'auto') return false;
        if (overflowX !== 'visible') return right > box.getBoundingClientRect().right + 1;
      }
      return width > 0 && right > innerWidth + 1;
    })
    .map(({ textContent }) => textContent);

type Edges = Pick<DOMRect, 'left' | 'right' | 'top' | 'bottom'>;

/**
 * Buttons that cover other texts, or are covered by them, when texts are twice as large. Content that can be scrolled
 * doesn't count.
 */
function findCoveredButtons() {
  // An open menu would close when the element that opened it moves.
  if ([...document.querySelectorAll('[role=menu]')].some(menu => menu.checkVisibility())) return [];
  document.documentElement.style.setProperty('text-size-adjust', '200%');
  const isFixed = (element: Element) => {
    if (!element.checkVisibility() || element.closest('[inert], [aria-hidden=true]')) return false;
    for (let box = element.parentElement; box; box = box.parentElement)
      if (box.scrollHeight > box.clientHeight && getComputedStyle(box).overflowY === 'auto') return false;
    return true;
  };
  const overlaps = (one: Edges, other: Edges) =>
    Math.min(one.right, other.right) - Math.max(one.left, other.left) > 2 &&
    Math.min(one.bottom, other.bottom) - Math.max(one.top, other.top) > 2;
  /** The visible part of a text. */
  const toLetters = (text: Element) => {
    const range = document.createRange();
    range.selectNodeContents(text);
    const [box, letters] = [text.getBoundingClientRect(), range.getBoundingClientRect()];
    const [left, right] = [Math.max(box.left, letters.left), Math.min(box.right, letters.right)];
    // A text that ends with an ellipsis also has letters below its box.
    const isClamped = getComputedStyle(text).webkitLineClamp !== 'none';
    const bottom = isClamped ? Math.min(box.bottom, letters.bottom) : letters.bottom;
    return { text, left, right, top: letters.top, bottom };
  };
  const texts = [...document.querySelectorAll('[dir=auto]')].filter(isFixed).map(toLetters);
  const pairs = [...document.querySelectorAll('button, [role=button], [role=link], [role=tab]')]
    .filter(isFixed)
    .flatMap(button => {
      const parts = [
        button.getBoundingClientRect(),
        ...Array.from(button.querySelectorAll('[dir=auto]'), toLetters),
      ];
      return texts
        .filter(({ text }) => !button.contains(text))
        .filter(other => parts.some(part => overlaps(part, other)))
        .map(({ text }) => `${button.ariaLabel || button.textContent} and ${text.textContent}`);
    });
  document.documentElement.style.removeProperty('text-size-adjust');
  return pairs;
}
