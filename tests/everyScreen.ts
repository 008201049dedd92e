import type { Page } from 'playwright-core';
import { test, vi } from 'vitest';
import { IN_REACH, pressBy, tryLists, type Way } from './everyControl';
import { prepareJourneys } from './journey';
import { findOutOfReach } from './outOfReach';
import { findFaults } from './screenFaults';

/** A word that doesn't fit into any line. */
export const LONG = 'Circulationpump'.repeat(8);

/** Screens in the order in which a technician sees them: the buttons to press, and a text that appears then. */
export type Walk = [presses: string[], shows: string][];

type Journey = Awaited<ReturnType<ReturnType<typeof prepareJourneys>>>;

const FOCUSABLE = ':is(button, input, textarea, [tabindex="0"])';

/**
 * Presses the button or text with this name that lies on top, once it is ready. "Escape" is the key. `prepare` runs before
 * each try.
 */
export async function press(
  page: Page,
  name: string,
  way: Way = 'finger',
  prepare?: (name: string) => Promise<void>,
) {
  if (name === 'Escape') return page.keyboard.press('Escape');
  const named = page
    .getByLabel(name, { exact: true })
    .and(page.locator(':not([role=group])'))
    .or(page.getByText(name, { exact: true }));
  const control =
    way === 'finger' ? named : page.locator(FOCUSABLE).and(named.or(page.locator('*', { has: named })));
  const wanted = control.and(page.locator(IN_REACH)).filter({ visible: true }).last();
  async function attempt() {
    await prepare?.(name);
    await pressBy(way, wanted);
  }
  // What was found may belong to a screen that is just closing, so look again.
  await vi.waitFor(attempt, { timeout: 60_000 });
}

/** Gives up the choices that were made to try the lists of a form, if its question hides what is wanted. */
const leaveForm = (page: Page) => async (wanted: string) => {
  const question = page.getByRole('dialog', { name: 'You have unsaved changes' });
  const leave = question.getByText(/^(Continue|Confirm)$/);
  if ((await leave.isVisible()) && !(await question.getByText(wanted).count())) await leave.click();
};

const ways = { phone: 'finger', tablet: 'keyboard' } as const;

/**
 * Tests whether people can read and use the screens that `go` walks through, and the lists on them: on a phone with a
 * finger, and on a tablet with the keyboard. Give the records on them a `LONG` text where a customer could have entered
 * one.
 */
export function lookAtScreens(
  of: string,
  go: (page: Page, cloud: Journey['cloud'], look: (walk: Walk) => Promise<void>) => Promise<void>,
) {
  const start = prepareJourneys();
  test.concurrent.for(['phone', 'tablet'] as const)(
    `the screens for ${of} can be read and used on a %s`,
    { timeout: 400_000 },
    async (size, { expect }) => {
      const { page, cloud } = await start(size, { isMobile: true });
      const thrown: string[] = [];
      page.on('pageerror', error => thrown.push(error.message));
      const tried = new Set<string>();
      const leave = leaveForm(page);
      await go(page, cloud, async walk => {
        for (const [presses, shows] of walk) {
          for (const name of presses) await press(page, name, ways[size], leave);
          const text = page.getByText(shows).filter({ visible: true }).first();
          await vi.waitFor(() => leave(shows).then(() => text.waitFor({ timeout: 2000 })), {
            timeout: 30_000,
          });
          await expect.poll(() => findFaults(page), { message: shows }).toEqual([]);
          await expect.poll(() => findOutOfReach(page, size), { message: shows }).toEqual([]);
          await tryLists(page, ways[size], tried);
          expect(thrown, shows).toEqual([]);
        }
      });
    },
  );
}
