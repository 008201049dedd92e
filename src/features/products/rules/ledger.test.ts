/*
 * Checks the arithmetic on confirmations: totals, what can still be entered or returned, stock
 * corrections, sums by product, and the bookings that make up for a processed line. Most cases
 * combine stored confirmations with staged entries, matched by cloudId, and takes count up while
 * returns count down. The small builders below fill in the same product and place, so that a case
 * names only what matters to it. One app is started for all tests.
 */
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { EStagedProductMode, type RecordOf } from '~/schema';
import { startApp } from '~tests/app';
import { findById } from './ids';
import {
  type Confirmation,
  changeStock,
  getAvailable,
  getLines,
  getMissing,
  getPlannedRest,
  getReturnable,
  getTotalQuantity,
  type StagedEntry,
  stageEntries,
  sumByProduct,
} from './ledger';
import { getDifference, isRefused } from './processed';

const { ADD, RETURN, REMOVE, REMOVE_RETURN } = EStagedProductMode;

let app: Awaited<ReturnType<typeof startApp>>;
beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app.stop());

/**
 * The quantity is text, as in a stored confirmation, while staged entries hold a number. Fields in
 * more win, which lets a case set a quantity that String would not produce, such as one with a
 * decimal comma.
 */
const took = (ProductConfirmationId: string, quantity: number, more?: Confirmation): Confirmation => ({
  ProductConfirmationId,
  ProductId: 'SEAL',
  StorageLocation: 'VAN',
  Quantity: String(quantity),
  Type: '',
  ...more,
});
const gave = (id: string, quantity: number, more?: Confirmation) =>
  took(id, quantity, { Type: 'RETURN', ...more });
/**
 * Marks a line as already sent to the back end. From then on a staged change to it no longer
 * counts: 3 stored and 5 staged give 3.
 */
const sent = { CloudStatusControl: { SentToBackend: 'X' } };

const entry = (
  mode: EStagedProductMode,
  cloudId: string,
  quantity: number,
  more?: Partial<StagedEntry>,
): StagedEntry => ({ mode, cloudId, quantity, productId: 'SEAL', storageLocation: 'VAN', ...more });

// A staged entry replaces the stored line with its id, and any other id adds a line. Removing the
// 3 beside a return of 1 therefore gives -1, and 3 with a new 2 and a new return of 1 gives 4.
it.each<[string, Confirmation[], StagedEntry[], number]>([
  ['nothing', [], [], 0],
  ['a changed line', [took('a', 3)], [entry(ADD, 'a', 5)], 5],
  ['a changed line and a return', [took('a', 3), gave('b', 1)], [entry(ADD, 'a', 5)], 4],
  ['a removed line', [took('a', 3), gave('b', 1)], [entry(REMOVE, 'a', 0)], -1],
  ['new lines', [took('a', 3)], [entry(ADD, 'b', 2), entry(RETURN, 'c', 1)], 4],
  ['an offset return', [took('a', 3, sent), gave('b', 2)], [entry(REMOVE_RETURN, 'b', 2)], 3],
  ['parts of a litre', [took('a', 0.1)], [entry(ADD, 'b', 0.2)], 0.3],
  ['a line that was sent meanwhile', [took('a', 3, sent)], [entry(ADD, 'a', 5)], 3],
])('counts %s', (_, stored, staged, total) => {
  // toBe allows no rounding error, so 0.1 and 0.2 must give exactly 0.3, which plain addition in
  // JavaScript doesn't.
  expect(getTotalQuantity(getLines(stored, staged))).toBe(total);
});

describe('staging', () => {
  // A take and a return of the same batch. They differ in cloudId, so an entry for one must leave
  // the other alone.
  const batches = [entry(ADD, 'a', 3, { batchId: 'B1' }), entry(RETURN, 'r', 1, { batchId: 'B1' })];

  // A quantity of 0 drops a line that was only staged, but becomes a REMOVE for a stored one. An
  // entry that equals the stored line leaves nothing staged. A missing batchId counts as
  // unchanged, and so does an empty customer field that the stored line lacks.
  it.each<[string, StagedEntry[], StagedEntry, string[]]>([
    ['replaces an entry in its place', batches, entry(ADD, 'a', 4, { batchId: 'B1' }), ['a 4', 'r 1']],
    ['keeps the other lines of the batch', batches, entry(RETURN, 'r', 2, { batchId: 'B1' }), ['a 3', 'r 2']],
    ['withdraws a new line without a quantity', batches, entry(RETURN, 'r', 0), ['a 3']],
    ['removes a stored line without a quantity', [], entry(ADD, 'held', 0), ['REMOVE held']],
    ['drops a change back to what is stored', [entry(ADD, 'held', 2)], entry(ADD, 'held', 7), []],
    ['sees a changed batch', [], entry(ADD, 'held', 7, { batchId: 'B2' }), ['held 7']],
    [
      'sees a changed field of the customer',
      [],
      entry(ADD, 'held', 7, { extensions: { ExtensionFieldOne: 'worn' } }),
      ['held 7'],
    ],
    [
      'sees no change in an equal field',
      [],
      entry(ADD, 'held', 7, { extensions: { ExtensionFieldOne: 'old', ExtensionFieldTwo: '' } }),
      [],
    ],
  ])('%s', (_, staged, given, left) => {
    const stored = [took('held', 7, { BatchId: 'B1', ExtensionFieldOne: ['old'] })];
    const names = stageEntries(staged, [given], stored).map(({ mode, cloudId, quantity }) =>
      mode === REMOVE ? `REMOVE ${cloudId}` : `${cloudId} ${quantity}`,
    );
    expect(names).toEqual(left);
  });
});

it('tells how much can be entered', () => {
  const stock = { Stock: 5, Batches: [{ BatchId: 'B1', Stock: 2 }] };
  const own = took('a', 3, { BatchId: 'B1' });
  // The stored line has lowered the stock itself.
  expect([getAvailable(stock), getAvailable(stock, own), getAvailable(stock, own, 'B1')]).toEqual([5, 8, 5]);
  // The own line took from B1, so its 3 are not given back to B2, which has no stock here.
  expect(getAvailable(stock, own, 'B2')).toBe(0);

  // Takes are 4 sent and 3 still open, the latter staged over the stored 2. Of 10 planned, 3 are
  // missing; the return of 1 doesn't raise that to 4. The planned rest is 6, because only the sent
  // 4 are deducted.
  const lines = getLines([took('a', 4, sent), gave('b', 1, sent), took('c', 2)], [entry(ADD, 'c', 3)]);
  expect([getPlannedRest('10', lines), getMissing('10', lines), getMissing(5, lines)]).toEqual([6, 3, 0]);
  // Here the return does count: 4 less 1 plus 3 makes 6 for all lines. No line names B1, so
  // nothing can be returned to it.
  expect([getReturnable(lines), getReturnable(lines, ''), getReturnable(lines, 'B1')]).toEqual([6, 3, 0]);
});

// The old line is undone before the new one is applied. Moving 3 from B1 to B2 thus keeps the
// total at 50 and changes the batches from 10 and 5 to 13 and 2. A line with a title was bought
// and changes nothing.
it.each<[string, Confirmation, Confirmation | undefined, number[]]>([
  ['a new line', {}, took('a', 3, { BatchId: 'B1' }), [47, 7, 5]],
  ['a return', {}, gave('a', 2, { BatchId: 'B1' }), [52, 12, 5]],
  ['a changed batch', took('a', 3, { BatchId: 'B1' }), took('a', 3, { BatchId: 'B2' }), [50, 13, 2]],
  ['a removed line', took('a', 3, { BatchId: 'B1' }), undefined, [53, 13, 5]],
  ['a bought item', {}, took('a', 3, { Title: 'Glue' }), [50, 10, 5]],
])('corrects the stock after %s', (_, before, after, left) => {
  const stock: RecordOf<'ProductStock'> = {
    Stock: 50,
    Batches: [
      { BatchId: 'B1', Stock: 10, SerialIds: ['s'] },
      { BatchId: 'B2', Stock: 5 },
    ],
  };
  const { Stock, Batches = [] } = changeStock(stock, before, after);
  expect([Stock, ...Batches.map(batch => batch.Stock)]).toEqual(left);
  // The other fields of a batch must survive the correction.
  expect(Batches[0]?.SerialIds).toEqual(['s']);
});

it('finds products by their id, with or without leading zeros, but not by a part of it', () => {
  const find = (id: string, ids: string[]) => findById(ids, id, it => it);
  expect(find('1002', ['81002', '001002', '1002'])).toBe('1002');
  expect(find('1002', ['81002', '001002'])).toBe('001002');
  expect(find('1002', ['81002', '10020'])).toBeUndefined();
});

it('sums up each product, of all days or of one', () => {
  // A time without an offset is read as local time, so 09:00 here and 18:00 below fall on the same
  // day in any time zone.
  const on = (day: string) => ({ ChangeControl: { TimeStamp: new Date(`2026-03-${day}T09:00`).getTime() } });
  const stored = [
    took('a', 3, { ProductId: '1002', Unit: 'pc', ...on('04') }),
    gave('b', 1, { ProductId: '001002', ...on('05') }),
    took('c', 2, on('05')),
  ];
  const sums = (day?: string) =>
    sumByProduct(stored, day ? new Date(`2026-03-${day}T18:00`).getTime() : undefined).map(
      ({ productId, quantity }) => `${productId} ${quantity}`,
    );
  // 1002 and 001002 are summed as one product, 3 less 1, under the id that came first.
  expect(sums()).toEqual(['1002 2', 'SEAL 2']);
  expect(sums('04')).toEqual(['1002 3']);
});

// This is the order in which JavaScript lists the keys of an object: whole numbers up to
// 4294967294 rise, and all other keys keep the order of insertion. Leading zeros, as in 007, or a
// fraction make an id one of the others.
it('sums up numbered products first, in rising order, and leaves all others in theirs', () => {
  const ids = 'SEAL 1002 4294967295 007 10.5 4294967294 4006381333931 0 99'.split(' ');
  const sums = sumByProduct(ids.map(ProductId => took(ProductId, 1, { ProductId })));
  expect(sums.map(({ productId }) => productId).join(' ')).toBe(
    '0 99 1002 4294967294 SEAL 4294967295 007 10.5 4006381333931',
  );
});

const B1 = { BatchId: 'B1' };

// The processed line stays as it is, and new entries book the difference. Going from 3 to 5.5 adds
// 2.5, and going down to 1 returns 2. With another batch nothing is offset: all 3 go back to B1
// and 4 are taken from B2. A smaller return becomes a take.
it.each<[string, Confirmation, StagedEntry, string[]]>([
  ['more', took('a', 3), entry(ADD, 'a', 5.5), ['ADD 2.5 ']],
  ['more than the back end has written', took('a', 0, { Quantity: '2,5' }), entry(ADD, 'a', 3), ['ADD 0.5 ']],
  ['less', took('a', 3, B1), entry(ADD, 'a', 1, { batchId: 'B1' }), ['RETURN 2 B1']],
  ['nothing', took('a', 3, B1), entry(REMOVE, 'a', 0, { batchId: 'B2' }), ['RETURN 3 B1']],
  ['another batch', took('a', 3, B1), entry(ADD, 'a', 4, { batchId: 'B2' }), ['RETURN 3 B1', 'ADD 4 B2']],
  ['a smaller return', gave('a', 3), entry(RETURN, 'a', 1), ['ADD 2 ']],
  ['no return', gave('a', 3), entry(REMOVE_RETURN, 'a', 3), ['ADD 3 ']],
  ['other fields alone', took('a', 3), entry(ADD, 'a', 3, { extensions: { ExtensionFieldOne: 'worn' } }), []],
])('books %s beside a processed line', (_, held, change, booked) => {
  const entries = getDifference(change, held);
  expect(entries.map(({ mode, quantity, batchId = '' }) => `${mode} ${quantity} ${batchId}`)).toEqual(booked);
  // A change that yields no booking, such as one to other fields alone, counts as refused.
  expect(isRefused(change, held)).toBe(!booked.length);
});
