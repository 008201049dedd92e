import type { Locator, Page } from 'playwright-core';
import { vi } from 'vitest';

/** People press with a finger, or move the focus and press Enter. */
export type Way = 'finger' | 'keyboard';

/** What a press can reach at once: nothing that a dialog covers, and no button that is busy. */
export const IN_REACH =
  ':not([inert], [inert] *, [role=button][aria-busy=true], [role=button][aria-busy=true] *)';

/** In milliseconds. On a busy machine, to find one control among many takes seconds. */
const PATIENCE = 15_000;

/** Presses a control once it is ready, and fails if that isn't possible, or if a key leaves nothing focused. */
export async function pressBy(way: Way, control: Locator) {
  if (way === 'finger') return control.click({ timeout: PATIENCE });
  const focus = async () => {
    await control.focus({ timeout: PATIENCE });
    return control.evaluate(element => element === document.activeElement);
  };
  await vi.waitUntil(focus, { timeout: PATIENCE });
  const page = control.page();
  await page.keyboard.press('Enter');
  // Otherwise people would have to begin again at the top of the page.
  const isKept = () => page.evaluate(() => document.activeElement !== document.body);
  await vi.waitUntil(isKept, { timeout: 5000 });
}

const OPENERS = '[aria-haspopup]:not([aria-disabled=true], :disabled)';

/**
 * Opens every list and dialog of the screen whose button tells that it has one, and goes back. From a list it chooses what
 * was chosen before, or else the first entry. Fails if something doesn't open or close, or if its button can't be pressed
 * afterwards. `tried` collects the names of all buttons, so that each is tried once.
 */
export async function tryLists(page: Page, way: Way, tried: Set<string>) {
  const openers = page.locator(OPENERS).and(page.locator(IN_REACH)).filter({ visible: true });
  for (let place = 0; place < (await openers.count()); place++) {
    const opener = openers.nth(place);
    const name = await opener.evaluate(
      element => `${element.role} ${element.ariaLabel || element.textContent}`,
    );
    if (tried.has(name)) continue;
    tried.add(name);
    try {
      await tryList(page, way, opener);
    } catch (failure) {
      throw new Error(`"${name}" doesn't work by ${way}`, { cause: failure });
    }
  }
}

async function tryList(page: Page, way: Way, opener: Locator) {
  const open = page
    .locator('[role=dialog], [role=listbox], [role=tree], [role=menu]')
    .filter({ visible: true });
  const before = await open.count();
  await pressBy(way, opener);
  await vi.waitUntil(async () => (await open.count()) > before, { timeout: 10_000 });

  const entries = open.last().getByRole('option').or(open.last().getByRole('treeitem'));
  const options = entries.and(page.locator(IN_REACH));
  const chosen = options.and(page.locator('[aria-selected=true]')).first();
  if (await options.count()) await pressBy(way, (await chosen.count()) ? chosen : options.first());
  if ((await open.count()) > before) await page.keyboard.press('Escape');
  await vi.waitUntil(async () => (await open.count()) === before, { timeout: 10_000 });
  await opener.click({ trial: true, timeout: 5000 });
}
