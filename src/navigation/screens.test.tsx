/*
 * Checks that a screen which is already open shows new texts and formats once a sync brings a
 * changed user record. Each case opens one route, waits for the old text, changes the user in the
 * simulated cloud, syncs and waits for the new text.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute, EStagedProductMode, type RecordOf } from '~/schema';
import { startWithOrder } from '~tests/order';
import { showScreens } from '~tests/showScreens';
import { screens } from './screens';

const { CALENDAR, PRODUCTS_FORM } = ERoute;

let app: Awaited<ReturnType<typeof startWithOrder>>;

beforeEach(async () => {
  // Only `Date` is faked. Timers keep running, since the awaited steps below may depend on them.
  vi.useFakeTimers({ now: new Date(2026, 0, 15, 14), toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const tomorrow = new Date(2026, 0, 16).getTime();
  // The start is in minutes after midnight: 9 * 60 = 540 gives the 09:00 that the calendar shows,
  // and 60 more minutes give 10:00.
  app = await startWithOrder({
    UserEvent: [
      {
        UserEventId: 'meeting',
        UserId: 'ada@example.com',
        StartDate: tomorrow,
        RecurrenceEndDate: tomorrow,
        StartTime: 9 * 60,
        Duration: 60,
      },
    ],
  });
  onTestFinished(() => app.stop());
  const hose = { productId: 'hose', storageLocation: '', title: 'Hose', quantity: 2.5, unit: 'm' };
  await app.store.dispatch.products.addStaged({
    entries: [{ ...hose, mode: EStagedProductMode.ADD, cloudId: '' }],
  });
});

const german = { Language: 'DE' };
/**
 * The record is merged only at its top level, so this replaces `Settings` as a whole.
 */
const otherFormats = { Settings: { IsUserActive: true, TimeFormat: 'HH[h]mm' } };

test.each<[route: typeof CALENDAR | typeof PRODUCTS_FORM, RecordOf<'User'>, before: string, after: string]>([
  [CALENDAR, german, 'Saturday, 17. January', 'Samstag, 17. Januar'],
  [CALENDAR, otherFormats, '16 January, 2026, 09:00 - 10:00', '16 January, 2026, 09h00 - 10h00'],
  [PRODUCTS_FORM, german, '2.5 m', '2,5 m'],
])(
  'the open screen %s follows what the office changes about the user: %o',
  async (route, change, before, after) => {
    await showScreens(app.store, ERoute.ORDERS, { [route]: screens[route] });
    navigationRef.navigate(route);
    // Proves that the screen was open with the old text before the change.
    await expect.element(page.getByText(before)).toBeVisible();
    const { records } = app.device.cloud;
    records.put('User', { ...records.get('User', 'ada@example.com'), ...change });
    await app.sync();
    await expect.element(page.getByText(after)).toBeVisible();
  },
);
