/*
 * Compares the time of reading the first 200 of 20,000 tickets through the app's query with that
 * of a handwritten SQL statement on the same database. The data is made and synced once, before
 * the benchmarks are declared, so neither of them measures the loading.
 */
import { bench, describe } from 'vitest';
import { Api } from '~/core/api';
import { startApp } from '~tests/app';
import { toTicketQuery } from './useTickets';

const many = <Made>(count: number, make: (index: number) => Made) =>
  Array.from({ length: count }, (_, index) => make(index));

/**
 * The titles stay distinct only up to 20,011 tickets, the modulus used below. Tickets 1, 2 and 3
 * get the numbers 7919, 15838 and 3746.
 */
const COUNT = 20_000;

const app = await startApp({
  cloud: {
    records: {
      // The titles are in another order than the ids, so that they have to be sorted.
      Ticket: many(COUNT, i => ({
        TicketId: `T${i}`,
        Title: `Pump ${(i * 7919) % 20_011} drips`,
        Description: 'x'.repeat(300),
        AssetId: `A${i % 500}`,
        AddressId: `D${i % 100}`,
      })),
      AssetTexts: many(500, i => ({
        AssetTextId: `A${i}~EN`,
        AssetId: `A${i}`,
        Language: 'EN',
        Title: `Pump ${i}`,
      })),
      Status: many(COUNT, i => ({
        StatusId: `Ticket~T${i}`,
        ObjectType: 'Ticket',
        ObjectId: `T${i}`,
        StatusCategoryTypeId: 'Ticket~OPEN',
      })),
      StatusCategoryType: [{ StatusCategoryTypeId: 'Ticket~OPEN', StatusCategoryKey: 'OPEN' }],
      Address: many(100, i => ({ AddressId: `D${i}`, Street: 'Dock Road', City: 'Northport' })),
    },
  },
});
await app.store.dispatch.app.syncApp();
const database = [...app.device.disk.databases.values()].at(-1);

/**
 * Each letter is the alias of a table in readBare, and with "_id" the name of its column: "t"
 * gives "t._id t_id".
 */
const pools = ['t', 'x', 's', 'c', 'd'];
const contents = pools.map(pool => `(SELECT content FROM record WHERE id = ${pool}_id)`).join();

/** The same page, read with nothing around the database. */
function readBare() {
  // The inner query sorts and cuts by ids alone. The contents are then looked up for the 200 rows
  // that are left.
  const rows = database?.all(
    `SELECT ${contents} FROM (SELECT ${pools.map(pool => `${pool}._id ${pool}_id`).join()} FROM Ticket t
      LEFT JOIN AssetTexts x ON x.AssetId = t.AssetId AND x.Language = 'EN'
      LEFT JOIN Status s ON s.ObjectId = t.TicketId AND s.StatusId LIKE 'Ticket~%'
      LEFT JOIN StatusCategoryType c ON c.StatusCategoryTypeId = s.StatusCategoryTypeId
      LEFT JOIN Address d ON d.AddressId = t.AddressId
      ORDER BY t.Title COLLATE NOCASE, t.TicketId LIMIT 200)`,
    [],
  );
  // Parsing belongs to the measured time. A join without a match gives null, which is skipped.
  for (const row of rows ?? []) for (const text of row) if (text) JSON.parse(text as string);
}

async function read() {
  const all = { search: '', sources: [], types: [], statuses: [] };
  const query = await toTicketQuery({ ...all, sort: 'Title', orderBy: 'asc' });
  const rows = await Api.getOrThrow('Ticket', { ...query, limit: '0,200' });
  // A short or empty page would look fast, so it fails instead.
  if (rows.size !== 200) throw new Error('The page is missing.');
}

describe('the first page of 20,000 requests, sorted by title', () => {
  bench('bare SQL', readBare);
  bench('request list', read);
});
