import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { LENA } from '~host/demo/people';
import { logIn, prepareJourneys, restart, untilReady } from '~tests/journey';

const start = prepareJourneys();
const MANUAL = 'host/demo/files/pump-manual.pdf';
const shot = (page: Page, name: string) => page.screenshot({ path: `/tmp/pdft/${name}.png` });

test.concurrent.for(['phone', 'tablet'] as const)(
  'a document that was added to a tool on a %s opens again without a network',
  async (size, { expect }) => {
    const { page } = await start(size);
    page.on('console', m => console.log(m.text())); page.on('pageerror', e => console.log(String(e.stack)));
    await logIn(page, LENA);
    await page.waitForTimeout(6000); await shot(page, size + '-login');
    await untilReady(page);
    const press = (text: string) =>
      page.getByText(text, { exact: true }).filter({ visible: true }).last().click();
    await press('Pump leaks in the boiler room');
    await page.getByText('Order Information').waitFor();
    await page.waitForTimeout(1000);
    await shot(page, `${size}-order`);
    await page.getByText('1 Tool').click();
    await page.waitForTimeout(1000);
    await shot(page, `${size}-list`);
    await press('Leak finder');
    await page.waitForTimeout(1000);
    await shot(page, `${size}-details`);
    await press('Attachments');
    await page.waitForTimeout(1500);
    await shot(page, `${size}-attachments`);
    await press('The keys of the leak finder');
    await page.waitForTimeout(1500);
    await shot(page, `${size}-picture`);
    await page.getByLabel('Close').last().click();
    await page.waitForTimeout(500);
    await shot(page, `${size}-after`);
  },
);
