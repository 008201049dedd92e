/*
 * Builds the query for stock rows together with their product data and organisation. The given
 * search and filters become a list of conditions, from which both the SQL text and its values are
 * taken. withProducts adds what product rows need, and the hook returns the rows as an array.
 */
import { Api, whereIn } from '~/core/api';
import { type Condition, contains } from '~/core/search';
import { createQueryHook } from '~/hooks/createQueryHook';
import type { RecordOf } from '~/schema';
import { getShownColumns, withProducts } from '../../products/models/readRows';
import type { ProductRow } from '../../products/rules/rows';

interface StockQuery {
  searchQueryProduct: string;
  /** Leaves out products that are out of stock. */
  isDisabledStock: boolean;
  /**
   * A missing or empty list sets no limit, here and for the organisations.
   */
  storageLocations?: string[];
  organizations?: string[];
}

export interface StockRow extends ProductRow {
  Organization: RecordOf<'Organization'>;
}

/**
 * Gives the name of a table or, with a second argument, of one of its columns.
 */
const column = Api.getTableName;

/** The stock of all storage locations, the smallest quantities first. */
export const useQueryStock = createQueryHook({
  query: async (given: StockQuery) => {
    // A condition is its SQL followed by its values. Taking text and values from the same list
    // keeps them in the same order, which placeholders depend on. The stock condition has no
    // values and adds none.
    const conditions = getConditions(given);
    // The pool joins are taken out so that the organisation can be added to them below instead of
    // replacing them.
    const { relevantPoolJoins, ...query } = withProducts({
      joins: [
        `INNER JOIN ${column('Organization')} ` +
          `ON ${column('Organization', 'OrganizationId')} = ${column('ProductStock', 'OrganizationId')}`,
      ],
      selection: conditions.map(([sql]) => sql).join(' AND '),
      selectionArgs: conditions.flatMap(([, ...values]) => values),
      // Many quantities are the same, but a row must not appear on two pages.
      orderBy: ['Stock', 'ProductId', 'StorageLocation'].map(name => column('ProductStock', name)).join(),
    });
    return {
      businessObject: 'ProductStock',
      ...query,
      relevantPoolJoins: [...relevantPoolJoins, 'Organization'],
    };
  },
  // A map yields its values in the order of insertion, so this step doesn't disturb the sorting.
  transformResponse: (rows: Map<string, StockRow>) => [...rows.values()],
});

function getConditions(given: StockQuery): Condition[] {
  const { searchQueryProduct, isDisabledStock, storageLocations = [], organizations = [] } = given;
  // Searching the organisation's name as well lets "south" find the stock of Branch South.
  const searched = [...getShownColumns(), column('Organization', 'Name')];
  const isOneOf = (name: string, ids: string[]): Condition[] => {
    const { selection, selectionArgs } = whereIn(column('ProductStock', name), ids);
    return ids.length ? [[selection, ...selectionArgs]] : [];
  };
  // Each part adds one condition or nothing. Text made only of spaces counts as no search.
  return [
    ...(searchQueryProduct.trim() ? [contains(searched, searchQueryProduct)] : []),
    ...(isDisabledStock ? [[`${column('ProductStock', 'Stock')} > 0`] satisfies Condition] : []),
    ...isOneOf('StorageLocation', storageLocations),
    ...isOneOf('OrganizationId', organizations),
  ];
}
