/*
 * Checks how the answers of the cloud are read: what has the wrong form is left out, errors are
 * thrown, and nothing found is no error.
 */
import { expect, test } from 'vitest';
import { toHistoryDetails, toOrderHistory, toTicketHistory } from './answers';

test('leaves out what is no text in the details of an order, and takes its times also by their ids', () => {
  const time = { UserId: 'lena@example.com' };
  const described = { timeConfirmations: [time] };
  // The object in place of a text and the null in the list both vanish. In the next answer the
  // keys a and b are dropped and only their values are read.
  expect(toHistoryDetails({ assetId: { odd: 1 }, timeConfirmations: [null, time] })).toEqual(described);
  expect(toHistoryDetails({ assetText: [null], timeConfirmations: { a: time, b: null } })).toEqual(described);
});

test.each([
  false,
  'Internal error',
  { error: 'Internal error' },
  { status: 500, message: 'Internal error', workOrder: null },
  [{ message: 'Internal error' }],
])('takes %j for a failure, and not for a past order', answer => {
  // All three must throw, or a list would show an error as an entry or as an empty history.
  for (const read of [toOrderHistory, toHistoryDetails, toTicketHistory])
    expect(() => read(answer)).toThrow();
});

test('takes a single order for a list of one, and an empty answer for an empty list', () => {
  const order = { orderId: '7', workOrder: { OrderId: '7' } };
  expect(toOrderHistory(order)).toEqual([order]);
  // Undefined is accepted as well as an empty list.
  for (const nothing of [[], {}, '']) expect(toOrderHistory(nothing) ?? []).toEqual([]);
});
