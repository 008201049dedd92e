import { Api, whereIn } from '~/core/api';
import { distinct } from '~/core/helpers/lists';
import { getTranslationByDescription } from '~/core/labels';
import { type Condition, joinTexts, toWords } from '~/core/search';
import { byText, compareTexts } from '~/core/sorting';
import { store } from '~/core/store';
import { createQueryHook } from '~/hooks/createQueryHook';
import { getLanguage } from '~/i18n';
import { isOfOrder } from '~/models/orders/objectRelation';
import { LinkTypes, type PoolName, type RecordOf } from '~/schema';

export interface TicketQuery {
  search: string;
  sort: string;
  orderBy: 'asc' | 'desc';
  /** The chosen values of the filters. */
  sources: string[];
  types: string[];
  statuses: string[];
  /** Lists only the tickets from which this order was created. */
  objectId?: string;
}

/** A ticket with the records that its card shows. */
export interface TicketRow {
  Ticket: RecordOf<'Ticket'>;
  Asset: RecordOf<'Asset'>;
  AssetTexts: RecordOf<'AssetTexts'>;
  StatusCategoryType: RecordOf<'StatusCategoryType'>;
  Address: RecordOf<'Address'>;
}

const column = Api.getTableName;
const ticket = (name: string) => column('Ticket', name);

/** The pools whose deleted records take a ticket off the list. An asset that was removed doesn't, nor does one of its texts. */
const joined = ['Ticket', 'Status', 'StatusCategoryType', 'Address'] as const;

/** The ids of the tickets from which orders were created: from any, or from this one. */
async function readOrigins(orderId = ''): Promise<string[]> {
  const found = await Api.getOrThrow('ObjectRelation', {
    selection: `LinkType = ? ${orderId && 'AND (FromObjectId = ? OR ToObjectId = ?)'}`,
    selectionArgs: [LinkTypes.ORIGIN_OF, ...(orderId ? [orderId, orderId] : [])],
  });
  const relations = [...found.values()].filter(relation => !orderId || isOfOrder(orderId, relation));
  return relations.flatMap(({ FromObjectId, FromObjectType, ToObjectId, ToObjectType }) => {
    if (FromObjectType === 'Ticket') return FromObjectId ?? [];
    return ToObjectType === 'Ticket' ? (ToObjectId ?? []) : [];
  });
}

/**
 * Each word of the search has to be on the card. The pool's table has no column for house numbers, so the addresses that
 * contain one of the words are read.
 */
async function toSearch(search: string): Promise<Condition[]> {
  const words = toWords(search);
  const inAddress = words.map(word => word.isInOneOf(['Street', 'PostalCode', 'City']));
  const found = await Api.getOrThrow('Address', {
    selection: inAddress.map(([sql]) => sql).join(' OR '),
    selectionArgs: inAddress.flatMap(([, ...values]) => values),
  });
  const own = ['TicketId', 'ExternalId', 'Title', 'AssetId', 'AssetLocationId'].map(ticket);
  return words.map(word => {
    const addresses = [...found.values()].filter(({ Street, HouseNumber, PostalCode, City }) =>
      word.isIn(joinTexts(Street, HouseNumber, PostalCode, City)),
    );
    const { selection, selectionArgs } = whereIn(
      ticket('AddressId'),
      addresses.map(({ AddressId = '' }) => AddressId),
    );
    const [sql, ...values] = word.isInOneOf([
      ...own,
      column('AssetTexts', 'Title'),
      column('Asset', 'Title'),
    ]);
    return [`(${sql} OR ${selection})`, ...values, ...selectionArgs];
  });
}

async function getConditions({ search, sources, types, statuses, objectId }: TicketQuery) {
  const conditions: Condition[] = [];
  const isOneOf = (name: string, values: string[]) => {
    const { selection, selectionArgs } = whereIn(name, values);
    conditions.push([selection, ...selectionArgs]);
  };
  if (search.trim()) conditions.push(...(await toSearch(search)));
  // Without relations there is no such ticket.
  if (sources.includes('Linked')) isOneOf(ticket('TicketId'), await readOrigins());
  if (objectId) isOneOf(ticket('TicketId'), await readOrigins(objectId));
  if (sources.includes('CreatedBy')) isOneOf(ticket('CreatedBy'), [store.getState().app.user.Email ?? '']);
  if (types.length) isOneOf(ticket('TicketType'), types);
  if (statuses.length) isOneOf(column('StatusCategoryType', 'StatusCategoryTypeId'), statuses);
  return conditions;
}

/**
 * SQL that gives each key of some reference data its place in a list, and 0 to all others. An order can't have arguments,
 * so the keys are written as bytes: whatever they contain, it can't be taken for SQL.
 */
function toPlace(name: string, keys: string[]): string {
  const cases = keys.map((key, place) => `WHEN ${toSql(key)} THEN ${place + 1}`);
  // A number would mean a column of the result.
  return cases.length ? `CASE ${name} ${cases.join(' ')} ELSE 0 END` : 'NULL';
}

function toSql(text: string) {
  const bytes = Array.from(new TextEncoder().encode(text), byte => byte.toString(16).padStart(2, '0'));
  return `CAST(X'${bytes.join('')}' AS TEXT)`;
}

const statusOrder = ['CLOSED', 'RESOLVED', 'ACTIVE', 'PENDING', 'OPEN'];

/** By what the tickets are sorted. For status and priority "ascending" begins with the most urgent ones. */
function getOrder({ sort, orderBy }: TicketQuery): string {
  const { priority, ticketTypes } = store.getState();
  const direction = orderBy === 'desc' ? 'DESC' : 'ASC';
  const reversed = orderBy === 'desc' ? 'ASC' : 'DESC';
  const nameOf = ({ Descriptions }: RecordOf<'TicketType'>) => getTranslationByDescription(Descriptions);
  switch (sort) {
    case 'TicketId':
      return `COALESCE(NULLIF(${ticket('ExternalId')}, ''), ${ticket('TicketId')}) COLLATE NOCASE ${direction}`;
    case 'Title':
      return `${byText(ticket('Title'))} COLLATE NOCASE ${direction}`;
    case 'CreatedDate':
      return `${ticket('TimeStamp')} ${direction}`;
    case 'Status':
      return `${toPlace(column('StatusCategoryType', 'StatusCategoryKey'), statusOrder)} ${reversed}`;
    case 'PriorityId': {
      const sorted = Object.values(priority).toSorted(
        (one, other) => Number(one.Priority ?? 0) - Number(other.Priority ?? 0),
      );
      const keys = sorted.map(({ PriorityId = '' }) => PriorityId);
      return `${toPlace(ticket('Priority'), keys)} ${reversed}`;
    }
    case 'TicketType': {
      const sorted = Object.values(ticketTypes).toSorted((one, other) =>
        compareTexts(nameOf(one), nameOf(other)),
      );
      const keys = sorted.map(({ TicketTypeId = '' }) => TicketTypeId);
      return `${toPlace(ticket('TicketType'), keys)} ${direction}`;
    }
    default:
      return ticket('TicketId');
  }
}

/** Reads the tickets on the device that match, all sorted before they are cut into pages. */
export async function toTicketQuery(given: TicketQuery) {
  const conditions = await getConditions(given);
  const join = (pool: PoolName, on: string) => `LEFT JOIN ${column(pool)} ON ${on}`;
  const status = (name: string) => column('Status', name);
  return {
    joins: [
      join('Asset', `${column('Asset', 'AssetId')} = ${ticket('AssetId')}`),
      join(
        'AssetTexts',
        `${column('AssetTexts', 'AssetId')} = ${ticket('AssetId')} AND ${column('AssetTexts', 'Language')} = ?`,
      ),
      // Orders have statuses, too, and their ids may be equal.
      join(
        'Status',
        `${status('ObjectId')} = ${ticket('TicketId')} AND ${status('StatusId')} LIKE 'Ticket~%'`,
      ),
      join(
        'StatusCategoryType',
        `${column('StatusCategoryType', 'StatusCategoryTypeId')} = ${status('StatusCategoryTypeId')}`,
      ),
      join('Address', `${column('Address', 'AddressId')} = ${ticket('AddressId')}`),
    ],
    selection: conditions.map(([sql]) => sql).join(' AND '),
    selectionArgs: [getLanguage(), ...conditions.flatMap(([, ...values]) => values)],
    orderBy: `${getOrder(given)}, ${ticket('TicketId')}`,
    relevantPoolJoins: [...joined],
  };
}

export const useTickets = createQueryHook({
  query: async (given: TicketQuery) => ({ businessObject: 'Ticket', ...(await toTicketQuery(given)) }),
  transformResponse: async (found: Map<string, TicketRow>) => {
    // An older copy of an edited ticket may lie beside it.
    const rows = [...new Map(Array.from(found.values(), row => [row.Ticket.TicketId, row])).values()];
    // The cards name the locations, which are only in the store if an order has loaded them.
    const locations = distinct(rows.map(({ Ticket }) => Ticket.AssetLocationId));
    const { assets, assetsText } = store.dispatch;
    if (locations.length)
      await Promise.all([assets.getAssets(locations), assetsText.getAssetsTexts(locations)]);
    return rows;
  },
});
