/*
 * Renders single bookings whose end is only one millisecond after their start, and expects the
 * amount as text instead of a period.
 */
import { Provider } from 'react-redux';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { ActivityTypes, type RecordOf } from '~/schema';
import { startWithOrder } from '~tests/order';
import { show } from '~tests/show';
import { TimeItem } from './TimeItem';

const StartDate = new Date(2026, 2, 5).getTime();
/**
 * Both cases share the unit MIN, even the one in kilometres. So the unit can't tell them apart:
 * 18.5 has to stay a plain number because of its activity, while 90 becomes 1h 30min.
 */
const wholeDay = { StartDate, EndDate: StartDate + 1, Unit: 'MIN' };

test.each<[string, RecordOf<'TimeConfirmation'>, shown: string]>([
  ['kilometres', { ...wholeDay, ActivityType: ActivityTypes.DRIVEN_TO, Duration: '18.5' }, '18.5'],
  ['minutes', { ...wholeDay, ActivityType: 'SETUP', Duration: '90' }, '1h 30min'],
])('typed %s that were stored as minutes of the day are no start and end', async (_, time, shown) => {
  const app = await startWithOrder();
  onTestFinished(() => app.stop());
  show(
    <Provider store={app.store}>
      <TimeItem time={time} index={0} onPress={() => {}} />
    </Provider>,
  );
  await expect.element(page.getByText(shown, { exact: true })).toBeVisible();
});
