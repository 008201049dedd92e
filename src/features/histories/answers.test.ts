import { expect, test } from 'vitest';
import { toHistoryDetails } from './answers';

test('leaves out what is no text in the details of an order, and takes its times also by their ids', () => {
  const time = { UserId: 'lena@example.com' };
  const described = { timeConfirmations: [time] };
  expect(toHistoryDetails({ assetId: { odd: 1 }, timeConfirmations: [null, time] })).toEqual(described);
  expect(toHistoryDetails({ assetText: [null], timeConfirmations: { a: time, b: null } })).toEqual(described);
});
