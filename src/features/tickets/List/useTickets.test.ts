/*
 * Runs the ticket query against a small set of records and compares the ids that come back, in
 * their order. Each case changes one or two parts of an otherwise empty query. The records are
 * built so that ids, titles, statuses, priorities and types each give a recognizable order.
 */
import { afterEach, expect, test } from 'vitest';
import { Api } from '~/core/api';
import { startApp } from '~tests/app';
import { type TicketQuery, type TicketRow, toTicketQuery } from './useTickets';

let app: Awaited<ReturnType<typeof startApp>>;
// Each test starts an app of its own, which has to stop before the next one.
afterEach(() => app.stop());

/**
 * The time stamp equals the id, so the newest ticket is 3. What is given in more comes last and
 * can replace the type.
 */
const ticket = (TicketId: string, more: object) => ({
  TicketId,
  TicketType: 'T1',
  ChangeControl: { Source: 'BAC', TimeStamp: Number(TicketId) },
  ...more,
});
/**
 * Ticket 2 has no status of its own, only an order with the same id has one. The only text of
 * ticket 3's asset is deleted, yet the ticket has to stay on the list.
 */
const records = {
  Ticket: [
    ticket('1', { Title: 'leaks by 100%', Priority: 'LOW', CreatedBy: 'ada@example.com' }),
    ticket('2', { Title: 'Öl rinnt', Priority: 'P/ö3', AddressId: 'depot' }),
    ticket('3', { Title: 'Smell', TicketType: "T'2", ExternalId: '0', AssetId: 'DRAIN' }),
  ],
  Asset: [{ AssetId: 'DRAIN', Title: 'Floor drain' }],
  AssetTexts: [{ AssetTextId: 'D', AssetId: 'DRAIN', Language: 'EN', ChangeControl: { Deleted: 'X' } }],
  Address: [{ AddressId: 'depot', Street: 'Dock Road', HouseNumber: '12a' }],
  TicketType: [
    { TicketTypeId: 'T1', Descriptions: [{ Language: 'EN', Title: 'Malfunction' }] },
    { TicketTypeId: "T'2", Descriptions: [{ Language: 'EN', Title: 'Wish' }] },
  ],
  Priority: [
    { PriorityId: 'LOW', Priority: '1' },
    { PriorityId: 'P/ö3', Priority: '9' },
  ],
  StatusCategoryType: [
    { StatusCategoryTypeId: 'Ticket~OPEN', StatusCategoryKey: 'OPEN' },
    { StatusCategoryTypeId: 'Ticket~CLOSED', StatusCategoryKey: 'CLOSED' },
  ],
  Status: [
    { StatusId: 'Ticket~1', ObjectType: 'Ticket', ObjectId: '1', StatusCategoryTypeId: 'Ticket~CLOSED' },
    { StatusId: 'Ticket~3', ObjectType: 'Ticket', ObjectId: '3', StatusCategoryTypeId: 'Ticket~OPEN' },
    // An order with the same id.
    { StatusId: '2', ObjectType: 'WorkOrderSchedulingAssignment', ObjectId: '2', MobileStatus: 'OPEN' },
  ],
  ObjectRelation: [
    {
      ObjectRelationId: 'R',
      LinkType: 'ORIGIN_OF',
      FromObjectId: '2',
      FromObjectType: 'Ticket',
      ToObjectId: 'O',
    },
  ],
};

// By id, ticket 3 counts as "0", its external id, so descending gives 2 1 3. By status, OPEN has
// place 5, CLOSED 1 and a missing status 0, and ascending begins with the highest place: 3 1 2.
// Equal places fall back to the ticket's id, as for tickets 1 and 2 when sorted by type. In a
// search each word has to match: "12" is found in the house number 12a, "13" nowhere.
test.each<[Partial<TicketQuery>, string]>([
  [{ sort: 'TicketId', orderBy: 'desc' }, '2 1 3'],
  [{ sort: 'Title' }, '1 2 3'],
  [{ sort: 'Status' }, '3 1 2'],
  [{ sort: 'PriorityId' }, '2 1 3'],
  [{ sort: 'TicketType', orderBy: 'desc' }, '3 1 2'],
  [{ sort: 'CreatedDate', orderBy: 'desc' }, '3 2 1'],
  [{ search: '%' }, '1'],
  [{ search: ' dock ' }, '2'],
  [{ search: 'öl dock road 12' }, '2'],
  [{ search: 'öl dock road 13' }, ''],
  [{ search: 'floor' }, '3'],
  [{ sources: ['CreatedBy'] }, '1'],
  [{ sources: ['Linked'] }, '2'],
  [{ sources: ['Linked', 'CreatedBy'] }, ''],
  [{ objectId: 'O' }, '2'],
  [{ objectId: 'unrelated' }, ''],
  // The request with the same id belongs to another order.
  [{ objectId: '2' }, ''],
  [{ types: ["T'2"] }, '3'],
  [{ statuses: ['Ticket~OPEN'] }, '3'],
])('with %o the list has the requests %s', async (given, expected) => {
  app = await startApp({ records });
  // The order is built from the priorities and types in the store, so both are loaded before
  // toTicketQuery runs.
  await app.store.dispatch.priority.getPriorities();
  await app.store.dispatch.ticketTypes.getTicketTypes();
  const all = { search: '', sort: '', orderBy: 'asc' as const, sources: [], types: [], statuses: [] };
  const rows = await Api.getOrThrow('Ticket', await toTicketQuery({ ...all, ...given }));
  expect(Array.from(rows.values(), row => (row as unknown as TicketRow).Ticket.TicketId).join(' ')).toBe(
    expected,
  );
});

// Without types in the store the place becomes NULL for each ticket, and the id alone decides the
// order.
test('before the types are loaded, sorting by them lists all requests, too', async () => {
  app = await startApp({ records });
  const given = { search: '', sort: 'TicketType', orderBy: 'asc' as const };
  const query = await toTicketQuery({ ...given, sources: [], types: [], statuses: [] });
  expect((await Api.getOrThrow('Ticket', query)).size).toBe(3);
});
