/*
 * Asks for the history of one asset in a small cloud and compares the order keys that come back,
 * joined in their sequence. The records are shared by all questions, which only read them.
 */
import { expect, test } from 'vitest';
import type { RecordOf } from '~/schema';
import { createCloud } from '.';
import type { Caller } from './answer';
import { historyAnswers } from './histories';

const order = (OrderId: string, Title: string, AssetId = 'PUMP-1') => ({ OrderId, Title, AssetId });
const part = (id: string, OrderId: string) => ({ WorkOrderSchedulingAssignmentId: id, OrderId });
const finished = (StatusId: string): RecordOf<'Status'> => ({ StatusId, MobileStatus: 'FINISHED' });

/**
 * Order 1 has no assignment and counts by its own status, and order 2 by its assignment A. Order 3
 * stays out because C is open, and 4 because nothing is finished. Order 5 is finished, but its
 * asset merely begins with PUMP-1.
 */
const { records } = createCloud({
  records: {
    WorkOrder: [
      order('1', 'Seal'),
      order('2', 'Bearing'),
      order('3', 'Half done'),
      order('4', 'Not planned yet'),
      order('5', 'Seal', 'PUMP-10'),
    ],
    WorkOrderSchedulingAssignment: [part('A', '2'), part('B', '3'), part('C', '3')],
    Status: ['1', 'A', 'B', '5'].map(finished),
  },
});

const ask = (search: string, sortField = 'OrderId', sortOrder = 'asc') => {
  const assetFields = ['AssetId.key', 'AssetLocationId.key'];
  const query = [{ key: assetFields, value: 'PUMP-1' }];
  if (search) query.push({ key: [...assetFields, 'Title', 'OrderId'], value: search });
  const options = { page: 0, pageLimit: 50, query, sortOptions: [{ sortField, sortOrder }] };
  const answer = historyAnswers['read-order-histories-basic'];
  const found = answer({ language: 'EN', options } as never, { records } as Caller);
  return (found as { orderId: string }[]).map(({ orderId }) => orderId).join(' ');
};

test('the history of an asset has only its finished orders, and is sorted only by known fields', () => {
  expect(ask('')).toBe('1 2');
  expect(ask('', 'Title')).toBe('2 1');
  expect(ask('seal')).toBe('1');
  // Every object inherits a `constructor`, so this name would slip through a check that doesn't
  // look at own fields alone.
  expect(() => ask('', 'constructor')).toThrow('constructor');
});
