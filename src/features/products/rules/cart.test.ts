/*
 * Checks how an answer of the external catalogue becomes staged entries, from the raw lines
 * through readCart and bookCart. The helper book runs both against the same rows, with nothing
 * staged before, and turns each entry into a short text to compare.
 */
import { expect, it } from 'vitest';
import { bookCart, readCart } from './cart';
import { addRows } from './rows';

/**
 * Batches are named by their position, B1 first. The stock of 1 is below the 3 that the first case
 * buys, which shows that it doesn't limit bought products.
 */
const row = (ProductId: string, batches: number[] = []) => ({
  Product: { ProductId },
  ProductText: { Text: `The ${ProductId}` },
  ProductStock: {
    StorageLocation: 'VAN',
    Stock: 1,
    Batches: batches.map((Stock, index) => ({ BatchId: `B${index + 1}`, Stock })),
  },
});
const rows = addRows({}, [row('0007'), row('OIL', [5, 0, 2]), row('EMPTY', [0]), row('GLUE', [0.1, 0.7])]);

const line = (id: string, quantity?: unknown, more = {}) => ({
  'NEW_ITEM-MATNR': id,
  'NEW_ITEM-QUANTITY': quantity,
  ...more,
});

const book = (...answer: unknown[]) => {
  const { entries, isIncomplete } = bookCart(readCart(answer), rows, { storageLocation: 'VAN' }, []);
  // The last word is the batch if stock was taken from one, and otherwise the title of the bought
  // item.
  const booked = entries.map(({ productId, quantity, batchId, title }) =>
    [quantity, productId, batchId ?? title].join(' '),
  );
  return [booked, isIncomplete];
};

// With 5, 0 and 2 in its batches, OIL gives 6 as 5 and 1, skipping the empty B2. Two lines of 4
// find only 7, so 1 stays unbooked and the cart is incomplete.
it.each<[string, unknown[], string[], boolean]>([
  ['buys a product without batches', [line('7', '3')], ['3 0007 The 0007'], false],
  [
    'takes 1 without a quantity',
    [line('7', '', { 'NEW_ITEM-DESCRIPTION': 'Clamp' })],
    ['1 0007 Clamp'],
    false,
  ],
  ['takes a product from its batches', [line('OIL', '6')], ['5 OIL B1', '1 OIL B3'], false],
  [
    'takes parts of a litre',
    [line('GLUE', 0.3), line('GLUE', 0.5)],
    ['0.1 GLUE B1', '0.2 GLUE B2', '0.5 GLUE B2'],
    false,
  ],
  ['takes no batch twice', [line('OIL', 4), line('OIL', 4)], ['4 OIL B1', '1 OIL B1', '2 OIL B3'], true],
  ['buys what no batch has', [line('EMPTY', 2)], ['2 EMPTY The EMPTY'], false],
  ['leaves out an unknown product', [line('8', 1), line('7', 1)], ['1 0007 The 0007'], true],
  ['refuses other quantities', ['-1', 'Infinity', 'x'].map(it => line('7', it)), [], true],
  [
    'takes a part of a litre, but of no piece',
    [line('7', 1.5, { 'NEW_ITEM-UNIT': 'l' }), line('7', 1.5, { 'NEW_ITEM-UNIT': 'pc' })],
    ['1.5 0007 The 0007'],
    true,
  ],
  ['refuses other answers', [null, 'cart', 5], [], true],
])('%s', (_, answer, booked, isIncomplete) => {
  expect(book(...answer)).toEqual([booked, isIncomplete]);
});
