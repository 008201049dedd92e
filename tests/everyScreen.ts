import type { Page } from 'playwright-core';
import { test, vi } from 'vitest';
import { prepareJourneys } from './journey';
import { findFaults } from './screenFaults';

/** A word that doesn't fit into any line. */
export const LONG = 'Circulationpump'.repeat(8);

/** Screens in the order in which a technician sees them: the buttons to press, and a text that appears then. */
export type Walk = [presses: string[], shows: string][];

type Journey = Awaited<ReturnType<ReturnType<typeof prepareJourneys>>>;

/** Presses the button or text with this name that lies on top, once it is ready. "Escape" is the key. */
export async function press(page: Page, name: string) {
  if (name === 'Escape') return page.keyboard.press('Escape');
  const named = page.getByLabel(name, { exact: true }).or(page.getByText(name, { exact: true }));
  const top = named
    .and(page.locator(':not([inert] *, [role=button][aria-busy=true] *)'))
    .filter({ visible: true })
    .last();
  // What was found may belong to a screen that is just closing, so look again.
  await vi.waitFor(() => top.click({ timeout: 5000 }), { timeout: 30_000 });
}

/**
 * Tests on a phone and on a tablet whether people can read and use the screens that `go` walks through. Give the records
 * on them a `LONG` text where a customer could have entered one.
 */
export function lookAtScreens(
  of: string,
  go: (page: Page, cloud: Journey['cloud'], look: (walk: Walk) => Promise<void>) => Promise<void>,
) {
  const start = prepareJourneys();
  test.concurrent.for(['phone', 'tablet'] as const)(
    `the screens for ${of} can be read and used on a %s`,
    { timeout: 240_000 },
    async (size, { expect }) => {
      const { page, cloud } = await start(size, { isMobile: true });
      await go(page, cloud, async walk => {
        for (const [presses, shows] of walk) {
          for (const name of presses) await press(page, name);
          await page.getByText(shows).filter({ visible: true }).first().waitFor();
          await expect.poll(() => findFaults(page), { message: shows }).toEqual([]);
        }
      });
    },
  );
}
