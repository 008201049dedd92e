/*
 * Tests the calendar with the browser's real layout, mostly by choosing a day and measuring
 * whether its heading reaches the top of the list. Only the date is faked, so timers and scrolling
 * run in real time and positions have to be polled. Entries grow, days disappear or the list is
 * covered on the way, since each of these can spoil a scroll position that was worked out before.
 * The last test needs no layout and checks the resting heights of the sheet as plain numbers.
 */
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Text } from '~/kit';
import { getFirstPicture } from '~tests/firstPicture';
import { show } from '~tests/show';
import { testIds } from '../testIds';
import { AgendaCalendar } from './AgendaCalendar';
import { getRest } from './getRest';

const january = (day: number) => `2026-01-${String(day).padStart(2, '0')}`;
/**
 * 31 days with 10 entries each. The index is one less than the day, so `items.slice(29)` holds 30
 * and 31 January.
 */
const items = Array.from({ length: 31 }, (_, index) => ({
  title: january(index + 1),
  data: Array.from({ length: 10 }, (_, entry) => `${index + 1}/${entry}`),
}));

test('a pressed day scrolls the list to its entries, and a month ends with its last day', async () => {
  // Faking the timers too would stop the polling and the delays that these tests wait for. Months
  // count from 0, so this is 1 January at 14:00.
  vi.useFakeTimers({ now: new Date(2026, 0, 1, 14), toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const [onDayChange, onMonthChange] = [vi.fn(), vi.fn()];
  show(
    <AgendaCalendar
      items={items}
      renderSectionHeader={title => <Text role="heading">{title}</Text>}
      renderItem={({ item }) => <Text key={item}>{item}</Text>}
      onDayChange={onDayChange}
      onMonthChange={onMonthChange}
    />,
  );
  // The handle below the week leaves the days free.
  const today = page.getByTestId(testIds.calendar.weak).getByLabelText('Thursday, 1 January 2026');
  await today.click({ position: { x: 20, y: 36 } });
  // The report is the local midnight of the day, although the clock stands at 14:00.
  expect(onDayChange).toHaveBeenCalledExactlyOnceWith(new Date(2026, 0, 1).getTime());
  onDayChange.mockClear();

  // 31 January isn't in the week of the 1st, so the month has to be opened first.
  await page.getByTestId(testIds.calendar.dragger).click();
  await page.getByTestId(testIds.calendar.days).getByLabelText('Saturday, 31 January 2026').click();
  expect(onDayChange).toHaveBeenCalledExactlyOnceWith(new Date(2026, 0, 31).getTime());
  await expect.element(page.getByRole('heading', { name: january(31) })).toBeInViewport();

  // From 31 January the arrow leads to 28 February, since that month has no 31st. It is reported
  // as a change of month only: `onDayChange` stays at the one call from before.
  await page.getByRole('button', { name: 'February 2026', exact: true }).click();
  expect(onMonthChange).toHaveBeenCalledExactlyOnceWith(new Date(2026, 1, 28).getTime());
  expect(onDayChange).toHaveBeenCalledOnce();
});

// A day is its heading of 20 and one entry: 4 days of 220 make 880, and 9 days of 80 make 720.
test.each([
  [200, 4],
  [60, 9],
])('the list first draws the days in sight: of entries %i high these are %i', async (height, count) => {
  // Has to be set up before the calendar is shown, or the first picture would already be over.
  const firstPicture = getFirstPicture('h1');
  show(
    <AgendaCalendar
      items={items.map(({ title }) => ({ title, data: [title] }))}
      renderSectionHeader={() => <View role="heading" style={{ height: 20 }} />}
      renderItem={({ item }) => <View key={item} style={{ height }} />}
    />,
  );
  expect(await firstPicture).toHaveLength(count);
  // The remaining days follow after the first picture, until all 31 have a heading.
  await expect.poll(() => page.getByRole('heading').elements().length).toBe(items.length);
});

const list = () => page.getByTestId(testIds.calendar.agendaList);

/**
 * Compares the upper edges of the heading and the list, and allows for a fraction of a pixel. A
 * heading that isn't drawn yet makes `element()` throw, which the poll takes as a reason to try
 * again.
 */
const expectAtTop = (name: string) =>
  expect
    .poll(() => {
      const heading = page.getByRole('heading', { name });
      const [day = 0, top = 0] = [heading, list()].map(it => it.element().getBoundingClientRect().top);
      return Math.abs(day - top);
    })
    .toBeLessThan(1);

/** Like an order, which shows its asset and partner as soon as they are loaded. */
function GrowingEntry() {
  const [height, setHeight] = useState(20);
  useEffect(() => {
    // `setTimeout` hands on its third argument, so this calls `setHeight(30)` after 300 ms.
    const timer = setTimeout(setHeight, 300, 30);
    return () => clearTimeout(timer);
  }, []);
  return <View testID="entry" style={{ height }} />;
}

test('the list opens at today and glides to another day, although entries above them grow', async () => {
  vi.useFakeTimers({ now: new Date(2026, 0, 15, 14), toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  show(
    <AgendaCalendar
      items={items}
      renderSectionHeader={title => <Text role="heading">{title}</Text>}
      renderItem={({ item }) => <GrowingEntry key={item} />}
    />,
  );
  const countGrown = () =>
    page
      .getByTestId('entry')
      .elements()
      .filter(({ clientHeight }) => clientHeight === 30).length;
  // All 31 * 10 entries have grown by 10 before the position is checked. The 14 days above the
  // 15th have then become 14 * 10 * 10 = 1400 higher.
  await expect.poll(countGrown).toBe(310);
  await expectAtTop(january(15));

  const week = page.getByTestId(testIds.calendar.weak);
  await week.getByLabelText('Saturday, 17 January 2026').click({ position: { x: 20, y: 36 } });
  // What follows the first heading lies above the 17th, so each new height below shifts the place
  // the list is heading for.
  const first = list().element().querySelector('h1')?.nextElementSibling as HTMLElement;
  for (const height of [200, 400, 600]) {
    await new Promise(resolve => setTimeout(resolve, 60));
    first.style.height = `${height}px`;
  }
  await expectAtTop(january(17));
});

/**
 * `display: 'none'` takes away the layout but keeps the calendar mounted, so its selected day
 * outlasts the covering.
 */
const HighDays = ({ days, isCovered = false }: { days: typeof items; isCovered?: boolean }) => (
  <View style={{ flex: 1, display: isCovered ? 'none' : 'flex' }}>
    <AgendaCalendar
      items={days}
      renderSectionHeader={title => <Text role="heading">{title}</Text>}
      renderItem={({ item }) => <View key={item} style={{ height: 80 }} />}
    />
  </View>
);

test('a chosen period opens at its last day, although the days before it turn out shorter', async () => {
  vi.useFakeTimers({ now: new Date(2026, 0, 31, 14), toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const render = show(<HighDays days={items.slice(30)} />);
  await expectAtTop(january(31));
  // The list is empty until both days are chosen.
  render(<HighDays days={[]} />);
  // The arrows lead to December and back, so 31 January is selected again while the list is still
  // empty.
  for (const name of ['December 2025', 'January 2026'])
    await page.getByRole('button', { name, exact: true }).click();
  // Now the 30th lies above the selected day, so staying at the beginning of the list would be
  // wrong.
  render(<HighDays days={items.slice(29)} />);
  await expect.element(page.getByRole('heading', { name: january(30) })).toBeInTheDocument();
  await expectAtTop(january(31));
});

test('a pressed day of a period shows from its beginning, although the other days disappear on the way there', async () => {
  vi.useFakeTimers({ now: new Date(2026, 0, 31, 14), toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const render = show(<HighDays days={items.slice(27)} />);
  await expectAtTop(january(31));
  const week = page.getByTestId(testIds.calendar.weak);
  await week.getByLabelText('Wednesday, 28 January 2026').click({ position: { x: 20, y: 36 } });
  // Leaves only the 28th, right after the press, when the list may still be passing the days that
  // go.
  render(<HighDays days={items.slice(27, 28)} />);
  // Makes sure that the position is measured in the shortened list and not in the old one.
  await expect.element(page.getByRole('heading', { name: january(31) })).not.toBeInTheDocument();
  await expectAtTop(january(28));
});

test('a list that is covered on its way to a day has reached it when it shows again', async () => {
  vi.useFakeTimers({ now: new Date(2026, 0, 4, 14), toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const render = show(<HighDays days={items} />);
  // The days above the 4th have to be drawn, or there would be no way to scroll back to the 1st.
  await expect.poll(() => page.getByRole('heading').elements().length).toBe(items.length);
  await expectAtTop(january(4));
  const week = page.getByTestId(testIds.calendar.weak);
  await week.getByLabelText('Thursday, 1 January 2026').click({ position: { x: 20, y: 36 } });
  render(<HighDays days={items} isCovered />);
  // Waits until the list is really hidden, so that the next render uncovers it.
  await expect.element(list()).not.toBeVisible();
  render(<HighDays days={items} />);
  await expectAtTop(january(1));
});

// An open sheet rests at 150 + 240 = 390. From 100 it opens only after more than 170, from 150 a
// drag by 1 is enough, and from 390 it closes after more than 30 the other way.
test.each([
  ['new', 100, 170, false, 100],
  ['new', 100, 171, true, 390],
  ['closed', 150, 1, true, 150],
  ['closed', 150, -1, false, 150],
  ['open', 390, -30, true, 390],
  ['open', 390, -31, false, 150],
])('a %s sheet that rests at %i, let go after a drag by %i', (_, rest, offset, isOpen, next) => {
  expect(getRest(rest, offset, { closed: 150, open: 240 })).toEqual({ isOpen, rest: next });
});
