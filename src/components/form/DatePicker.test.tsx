import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { dateTime } from '~/core/dateTime';
import { startApp } from '~tests/app';
import { show } from '~tests/show';
import { DatePicker } from './DatePicker';

afterEach(() => vi.useRealTimers());

test('another day keeps the time of a field that shows it, and otherwise gets the present one', async () => {
  const app = await startApp();
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 4, 6, 16, 30) });
  const change = vi.fn();
  const field = { value: new Date(2026, 4, 4, 8).getTime(), onChange: change };
  show(
    <>
      <DatePicker label="Start" showTime {...field} />
      <DatePicker label="Day" {...field} />
      <DatePicker label="End" showTime onChange={change} />
    </>,
  );
  for (const [name, time] of [
    ['Start', '08:00'],
    ['Day', '16:30'],
    ['End', '16:30'],
  ]) {
    await page.getByRole('combobox', { name }).click();
    await page.getByRole('button', { name: /12 May/ }).click();
    expect(dateTime(change.mock.lastCall?.[0]).format('DD HH:mm')).toBe(`12 ${time}`);
    await page.getByRole('dialog').click({ position: { x: 1, y: 1 } });
  }
  await app.stop();
});
