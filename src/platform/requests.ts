/*
 * Describes the requests that go to the host and offers builders for three of them. One factory,
 * `builderOf`, makes all builder classes from a function with the initial values: it adds the
 * fields and setters at runtime, while the `Builder` type tells the compiler about them. The
 * setters change the builder and `build()` then copies its fields into a plain object.
 */
import type { PoolName } from '~/schema';
import type { ClientContext } from './codes';

/** A value for a comparison. Flags are compared with the texts "true" and "false". */
export type SelectionArgument = string | number;

/** A query over one pool, made of pieces of SQL. */
export interface BOQuery {
  applicationname: string | null;
  poolname: PoolName;
  thingId: number;
  key: string | null;
  distinct: boolean;
  columns: string[] | null;
  joins: string[] | null;
  selection: string | null;
  /**
   * The values for the placeholders in `selection`, kept out of the SQL text: `OrderId = ?` goes
   * with `['1']`.
   */
  selectionArgs: SelectionArgument[] | null;
  groupBy: string | null;
  having: string | null;
  orderBy: string | null;
  /**
   * A text like the other pieces of SQL, so ten rows are '10' and not 10.
   */
  limit: string | null;
  keys: string[] | null;
}

export interface BOCountQuery {
  applicationname: string | null;
  poolname: PoolName;
  thingId: number;
  selection: string | null;
  selectionArgs: SelectionArgument[] | null;
  joins: string[] | null;
}

export interface IntegrationCallData {
  payload: unknown;
  parameters: Record<string, unknown> | null;
  headers: Record<string, string> | null;
  responseKey: string | null;
  applicationname: string | null;
  integrationInName: string;
  thingId: number;
}

export interface BlobKey {
  containername: string;
  path: string;
  /**
   * May be left out by callers. The managers replace a missing value with null before they ask.
   */
  filename?: string | null;
  applicationname?: string | null;
}

/** A stored blob. `base64Data` is its content, `dataPath` the path of its file on the device. */
export interface BlobEntry {
  applicationname: string | null;
  containername: string;
  path: string;
  filename: string | null;
  mimeType: string | null;
  metaData: string | null;
  ttl: number | null;
  base64Data: string | null;
  dataPath: string | null;
  timestamp: number | null;
}

export interface SyncOptions {
  syncConnectTimeoutInSeconds?: number | null;
  syncReadTimeoutInSeconds?: number | null;
  syncTimeoutInSeconds?: number | null;
  syncOnFastNetworkOnly?: boolean;
  maxNumLogMessageUploads?: number | null;
  maxNumQueueEntryUploads?: number | null;
  clientContext?: ClientContext;
}

/**
 * Fields can be read but not assigned. Each one outside `Mandatory` gets a setter named after it:
 * `limit` leads to `setLimit`, which takes a `string | null` and returns the builder for chaining.
 */
type Builder<Value, Mandatory extends keyof Value> = Readonly<Value> & {
  [Field in Exclude<keyof Value, Mandatory> as `set${Capitalize<string & Field>}`]: (
    value: Value[Field],
  ) => Builder<Value, Mandatory>;
} & { build(): Value };

/** Creates a builder class. `start` answers the initial values. Each field has a setter, unless it is mandatory. */
function builderOf<Value extends object, Mandatory extends keyof Value, Given extends unknown[]>(
  start: (...given: Given) => Value,
) {
  class ValueBuilder {
    /**
     * Lets the constructor assign members whose names are only known at runtime.
     */
    [member: string]: unknown;

    constructor(...given: Given) {
      // Runs `start` for every builder, so no two share the initial record. The list also fixes
      // which fields exist and their order: one that `start` omits would have no setter and be
      // missing from the result.
      const fields = Object.entries(start(...given));
      for (const [field, value] of fields) {
        this[field] = value;
        // For `limit` this creates `setLimit`. Mandatory fields get a setter at runtime as well,
        // and only the type hides it. `Object.assign` returns the builder itself, which makes
        // chaining work.
        this[`set${field[0]?.toUpperCase()}${field.slice(1)}`] = (next: unknown) =>
          Object.assign(this, { [field]: next });
      }
      // Reads the current values at the time of the call and leaves the setters out. The copy is
      // shallow: a list such as `selectionArgs` is shared with the builder.
      this.build = () => Object.fromEntries(fields.map(([field]) => [field, this[field]]));
    }
  }
  // The cast is needed because the compiler can't see the members made in the constructor. Nothing
  // checks that they match the `Builder` type.
  return ValueBuilder as unknown as new (
    ...given: Given
  ) => Builder<Value, Mandatory>;
}

export const BOQueryBuilder = builderOf<BOQuery, 'poolname', [poolname: PoolName]>(poolname => ({
  applicationname: null,
  poolname,
  thingId: 0,
  key: null,
  distinct: false,
  columns: null,
  joins: null,
  selection: null,
  selectionArgs: null,
  groupBy: null,
  having: null,
  orderBy: null,
  limit: null,
  keys: null,
}));

export const BOCountQueryBuilder = builderOf<BOCountQuery, 'poolname', [poolname: PoolName]>(poolname => ({
  applicationname: null,
  poolname,
  thingId: 0,
  selection: null,
  selectionArgs: null,
  joins: null,
}));

/**
 * `responseKey` counts as mandatory and so has no setter in the type, yet it may be omitted and is
 * then null. The order of the fields shows in the JSON text that a test compares.
 */
export const IntegrationCallDataBuilder = builderOf<
  IntegrationCallData,
  'integrationInName' | 'responseKey',
  [integrationInName: string, responseKey?: string | null]
>((integrationInName, responseKey = null) => ({
  payload: null,
  parameters: null,
  headers: null,
  responseKey,
  applicationname: null,
  integrationInName,
  thingId: 0,
}));

/**
 * `createExpression('T1', 'OrderId')` gives `"T1".OrderId`. An empty column counts as none.
 */
export const BOQueryUtils = {
  /** The quoted name of a table, or of one of its columns. */
  createExpression: (table: string, column?: string) => (column ? `"${table}".${column}` : `"${table}"`),
  quoteColumnname: (column: string) => `"${column}"`,
};
