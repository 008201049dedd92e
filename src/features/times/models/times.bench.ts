/*
 * Compares a bare read of the database for "My times" with the whole path through the effect, the
 * store and the selector. Both run on the same 20,000 entries, stored once before the first run.
 */
import { bench, describe } from 'vitest';
import { startWithOrder } from '~tests/order';
import { selectRangeData } from './times';

const HOUR = 60 * 60 * 1000;
const now = Date.now();

/** Eight times a day, since seven years ago. */
const { device, store } = await startWithOrder({
  TimeConfirmation: Array.from({ length: 20_000 }, (_, index) => ({
    TimeConfirmationId: `time-${index}`,
    UserId: 'ada@example.com',
    ActivityType: '1',
    StartDate: now - index * 3 * HOUR,
    EndDate: now - index * 3 * HOUR + HOUR,
    Duration: '60',
    Unit: 'MIN',
    ToolId: null,
    OrderId: 'pump',
    WorkOrderSchedulingAssignmentId: 'pump-ada',
    Text: 'Looked after the bearings, the oil and the filter, and noted the pressure.',
  })),
});
const database = [...device.disk.databases.values()].at(-1);
/**
 * Entries lie three hours apart, so they reach back 2,500 days. This month lies well inside, with
 * about 500 entries in its 62 days.
 */
const month = now - 1000 * 24 * HOUR;

describe('two months of "My times" among 20,000 entries', () => {
  bench('bare SQL', () => {
    const rows = database?.all(
      `SELECT key, content FROM "TimeConfirmation" JOIN record ON id = _id
        WHERE StartDate >= ? AND StartDate <= ? AND "TimeConfirmation".UserId = ?
          AND (ToolId = '' OR ToolId IS NULL) AND (Deleted = '' OR Deleted IS NULL)
        ORDER BY StartDate`,
      [month - 31 * 24 * HOUR, month + 31 * 24 * HOUR, 'ada@example.com'],
    );
    new Map(rows?.map(([key, content]) => [key, JSON.parse(content as string)]));
  });
  bench('loaded and sorted', async () => {
    // Each load puts a new object into the state, so the cached selector has to sort again.
    await store.dispatch.times.getTimeRange(month);
    selectRangeData(store.getState());
  });
});
