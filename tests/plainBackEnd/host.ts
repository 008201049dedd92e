/*
 * Answers the app's bridge calls from an in-memory SQLite database and a few maps, with a plain
 * cloud object behind them. Each pool is a table that holds a record as JSON text, its state, and
 * its columns for queries. A call comes in through the bridge, is looked up by manager and method,
 * and its result goes back as a sorted copy. The app's own writes wait as 'unsent', become
 * 'accepted' after their upload, and give way to the cloud's version in a later download. A host
 * gets no calls until `layBridge` has made its bridge the global one.
 */
import loadSqlite from '@sqlite.org/sqlite-wasm';
import {
  type BOCountQuery,
  type BOQuery,
  type HostBridge,
  type HostCalls,
  type HostFailure,
  type IntegrationCallData,
  isHiddenRefusal,
  type StoredRecord,
  SyncType,
} from '~/platform';
import { BundleName, columnValue, Pool, type PoolName, schema, storedValue } from '~/schema';
import type { PlainCloud, Upload } from './cloud';

/** Answers to all calls that the app makes. The compiler asks for each of them. */
type Answers = {
  /**
   * Leaves out a manager of whose methods none remains: `keyof` is `never` then, and a key mapped
   * to `never` disappears.
   */
  [Manager in keyof HostCalls as keyof Answered<HostCalls[Manager]> extends never
    ? never
    : Manager]: Answered<HostCalls[Manager]>;
};
type Answered<Calls> = {
  [Method in keyof Calls as Calls[Method] extends (given: never) => infer Answer
    ? [Answer] extends [never]
      ? never
      : Method
    : never]: Calls[Method];
};

/** The syncs that download records. The others are for new versions of the app, or for uploads, which the app makes itself. */
const withRecords = [SyncType.FullSync, SyncType.DownloadOnly, SyncType.DownloadBusinessObjectsOnly];

/**
 * One promise for the whole module: hosts that start later share the loaded library, while each
 * opens a database of its own.
 */
let loaded: ReturnType<typeof loadSqlite> | undefined;

/**
 * The least host on which the app works: it does what `src/platform/calls.ts` says. A sync removes what the cloud no longer
 * sends, but nothing that the device has written. It replaces that as soon as the cloud has accepted it.
 */
export async function startPlainHost(cloud: PlainCloud, user: string) {
  loaded ??= loadSqlite();
  const { oo1 } = await loaded;
  const database = new oo1.DB(':memory:');
  const run = (sql: string, bind: unknown[] = []) =>
    database.exec({ sql, bind: bind as never, rowMode: 'array', returnValue: 'resultRows' });
  for (const pool of Object.values(Pool)) {
    // A NUMERIC column turns digits into a number, so 10 comes after 9. A column without a type
    // keeps a text such as '0010' as it is.
    const columns = schema[pool].columns.map(
      ({ name, type }) => `"${name}" ${type === 'number' ? 'NUMERIC' : ''}`,
    );
    // `put` fills these columns by position, so both must keep the same order: key, record, state,
    // then those of the schema.
    run(`CREATE TABLE "${pool}" (${['_key PRIMARY KEY', '_record', '_state', ...columns].join()})`);
  }
  const variables = new Map<string, unknown>();
  // `Storage` and `SecureStorage` share this map, so a key written through one is found through
  // the other.
  const texts = new Map<string, string>();
  const files = new Map<string, string>();
  const listeners = new Set<(isOnline: boolean) => void>();
  const host = {
    isOnline: true,
    /** While this is set, the cloud gets all calls, but their answers are lost. */
    losesAnswers: false,
    /** After this number of writes all calls fail until the next start, as if the app had been killed. */
    writesLeft: Number.POSITIVE_INFINITY,
    setOnline(isOnline: boolean) {
      host.isOnline = isOnline;
      for (const listener of listeners) listener(isOnline);
    },
    /** Lets the app that starts next use this host. */
    layBridge() {
      // Only the count and the listeners begin anew. Tables, texts, files and the online state
      // stay as the last app left them.
      host.writesLeft = Number.POSITIVE_INFINITY;
      listeners.clear();
      globalThis.hostBridge = bridge;
    },
    close: () => database.close(),
  };

  /** `state` tells whether the record is the cloud's, or the cloud still has to get it, or has accepted it. */
  function put(pool: PoolName, key: string, record: StoredRecord, state: 'cloud' | 'unsent' | 'accepted') {
    const row = [
      key,
      JSON.stringify(record),
      state,
      ...schema[pool].columns.map(column => storedValue(column, record)),
    ];
    // Replaces the whole row of this key, its state included. An 'accepted' record that the app
    // changes again is therefore 'unsent' once more.
    run(`REPLACE INTO "${pool}" VALUES (${row.map(() => '?').join()})`, row);
  }

  function download(syncType?: SyncType) {
    // Fails before any row is touched, so a device without a network keeps what it has.
    reachCloud();
    // An order needn't wait for pictures, nor does one that is taken away during the work lose them.
    const isWanted = (pool: PoolName) =>
      syncType !== SyncType.DownloadBusinessObjectsOnly || pool !== Pool.Attachment;
    const sent = cloud.recordsOf(user).filter(({ pool }) => isWanted(pool));
    run('BEGIN');
    // An 'unsent' row holds work that the cloud doesn't have yet, so it is skipped. Rows that are
    // 'cloud' or 'accepted' are overwritten and count as the cloud's from then on.
    for (const { pool, key, record } of sent)
      if (!run(`SELECT 1 FROM "${pool}" WHERE _key = ? AND _state = 'unsent'`, [key]).length)
        put(pool, key, sorted(record), 'cloud');
    for (const pool of Object.values(Pool).filter(isWanted)) {
      // The keys travel as one JSON array in a single bound value, however many there are. If the
      // cloud sends none for a pool, `NOT IN` holds for every row, and all its 'cloud' rows go.
      // 'accepted' rows stay even then.
      const keys = sent.flatMap(entry => (entry.pool === pool ? entry.key : []));
      const isGone = `_state = 'cloud' AND _key NOT IN (SELECT value FROM json_each(?))`;
      run(`DELETE FROM "${pool}" WHERE ${isGone}`, [JSON.stringify(keys)]);
    }
    run('COMMIT');
  }

  function reachCloud() {
    if (!host.isOnline) throw failure('The cloud cannot be reached.', 455);
  }

  function integrate({ integrationInName: name, payload }: IntegrationCallData) {
    reachCloud();
    const responseObject = cloud.answer(user, name, payload);
    // This comes after the cloud has handled the call: it may hold the records already, while the
    // rows here stay 'unsent'.
    if (host.losesAnswers) throw failure('There was no answer.', 455);
    // If the user has changed a record meanwhile, the cloud has yet to get its new version.
    const isAccepted = responseObject.status < 300 && !isHiddenRefusal(responseObject.data);
    // The stored JSON text is compared, not its meaning, so the same fields in another order would
    // count as another version. Records are therefore stored with sorted fields.
    if (name === 'create-update-bo' && isAccepted)
      for (const { poolname, key, data } of payload as Upload[])
        run(`UPDATE "${poolname}" SET _state = 'accepted' WHERE _key = ? AND _record = ?`, [key, data]);
    return { integrationCallResult: { hasError: false, errorMessage: '', responseObject } };
  }

  const integrateAll: Answers['SyncManager']['callIntegrationsWithAppname'] = given => {
    // The calls run one after another. A failure that is thrown ends them: later calls aren't made
    // and no download follows, but earlier ones have taken effect.
    const answers = (JSON.parse(given.integrationCallDatas) as IntegrationCallData[]).map(integrate);
    if (given.syncNewAssignments) download();
    return answers;
  };

  /** The part of a query after SELECT and its columns. */
  function search({ poolname, joins, selection, selectionArgs, ...query }: BOCountQuery & Partial<BOQuery>) {
    // A single key and a list become one filter. With neither, or with an empty list, there is no
    // condition on keys.
    const keys = [query.key, ...(query.keys ?? [])].filter(Boolean);
    const conditions = [
      selection && `(${selection})`,
      keys.length && `"${poolname}"._key IN (SELECT value FROM json_each(?))`,
    ].filter(Boolean);
    const parts = [
      `FROM "${poolname}"`,
      ...(joins ?? []),
      conditions.length && `WHERE ${conditions.join(' AND ')}`,
      query.groupBy && `GROUP BY ${query.groupBy}`,
      query.having && `HAVING ${query.having}`,
      query.orderBy && `ORDER BY ${query.orderBy}`,
      query.limit && `LIMIT ${query.limit}`,
    ];
    // The bound values must follow the question marks in the text: first those of the selection,
    // then the keys. The selection `OrderId = ?` with 'pump' and the key 'a' binds 'pump' and
    // '["a"]'.
    return {
      text: parts.filter(Boolean).join(' '),
      bound: [...(selectionArgs ?? []), ...(keys.length ? [JSON.stringify(keys)] : [])],
    };
  }

  function find(query: BOQuery): Map<string, StoredRecord> {
    const { poolname, columns, joins } = query;
    const { text, bound } = search(query);
    // The joined pools are read from the text of the joins: `LEFT JOIN "WorkOrderTask" ON` gives
    // WorkOrderTask. `toAnswer` pairs names and records by index, so the query selects the records
    // in this same order.
    const pools = [
      poolname,
      ...(joins ?? []).flatMap(join => [...join.matchAll(/JOIN "?(\w+)/gi)].map(([, name]) => name)),
    ];
    const rows = run(`SELECT "${poolname}"._key, ${pools.map(pool => `"${pool}"._record`)} ${text}`, bound);
    const wanted = schema[poolname].columns.filter(({ name }) => columns?.includes(name));
    // If columns are asked for, the answer has only those, taken from the main pool, even with
    // joins. Otherwise joins give an object of records by pool name, and a plain query gives the
    // record itself.
    const toAnswer = (records: StoredRecord[]): StoredRecord => {
      const [record = {}] = records;
      if (columns)
        return Object.fromEntries(wanted.map(column => [column.name, columnValue(column, record)]));
      return joins?.length ? Object.fromEntries(pools.map((pool, index) => [pool, records[index]])) : record;
    };
    // A LEFT JOIN without a match yields null, which parses to null again by way of the text
    // 'null'.
    const parse = (record: unknown) => JSON.parse(String(record ?? null));
    // Entries keep the order of the query, but each key occurs once: if a join gives three rows
    // for one order, the last one stays.
    return new Map(rows.map(([key, ...records]) => [String(key), toAnswer(records.map(parse))]));
  }

  const itemsOf = (items: Map<string, string>) => ({
    getItem: ({ key }: { key: string }) => items.get(key) ?? null,
    setItem: ({ key, value }: { key: string; value: string }) => void items.set(key, value),
    removeItem: ({ key }: { key: string }) => void items.delete(key),
  });

  const answers: Answers = {
    SyncManager: {
      isNetworkAvailable: () => host.isOnline,
      startSync({ syncType }) {
        // Other types do nothing and need no network.
        if (withRecords.includes(syncType)) download(syncType);
      },
      callIntegrationWithAppname: given => integrateAll(given)[0],
      callIntegrationsWithAppname: integrateAll,
      isInitialSyncSuccessful: () => true,
      setDefaultSyncReadTimeout: () => undefined,
      setDefaultSyncTimeout: () => undefined,
      downloadBlob: () => undefined,
    },
    BundleManager: {
      listMainMenuBundles: () => [],
      startMainMenuBundle: () => undefined,
      callBundle: () => undefined,
      getBundleVersion: () => undefined,
      getBundleUpdateVersion: () => undefined,
      getBundleUpdateNotification: () => false,
      restartCurrentBundle: () => undefined,
      getCurrentBundleFilePath: () => '',
    },
    UtilsManager: { generateUUID: () => crypto.randomUUID() },
    DataManager: {
      queryBusinessObject: ({ poolname, key }) => find({ poolname, key } as BOQuery).get(key),
      queryBusinessObjects: find,
      // Counts rows, so with joins the number can exceed the entries that `find` returns.
      countBusinessObjects(query) {
        const { text, bound } = search(query);
        return Number(run(`SELECT COUNT(*) ${text}`, bound)[0]?.[0]);
      },
      insertOrUpdateBusinessObject({ poolname, key, record }) {
        // Only a record stamped 'MOB' waits for its upload. One without a stamp counts as the
        // cloud's, so a download of its pool removes it if the cloud doesn't send it.
        const { Source } = (record.ChangeControl ?? {}) as { Source?: string };
        put(poolname, key, record, Source === 'MOB' ? 'unsent' : 'cloud');
      },
      deleteBusinessObject: ({ poolname, key }) =>
        void run(`DELETE FROM "${poolname}" WHERE _key = ?`, [key]),
      getBusinessObjectTablename: ({ poolname }) => poolname,
      listBusinessObjectPools: () => Object.values(Pool).map(poolname => ({ poolname })),
      resetBusinessObjectPools({ pools }) {
        for (const { poolname } of pools) run(`DELETE FROM "${poolname}" WHERE _state <> 'unsent'`);
      },
      getBlob: () => undefined,
      deleteBlob: () => undefined,
      resetCurrentUserBusinessObjectData: () => undefined,
      resetBlobStorage: () => undefined,
      setGlobalContextData: ({ key, value }) => void variables.set(key, value),
      getGlobalContextData: ({ key }) => variables.get(key),
      deleteGlobalContextData: ({ key }) => void variables.delete(key),
    },
    LogManager: { error: () => undefined },
    Storage: itemsOf(texts),
    SecureStorage: itemsOf(texts),
    Files: {
      read: ({ path }) => files.get(path) ?? null,
      write: ({ path, content }) => void files.set(path, content),
      exists: ({ path }) => files.has(path),
      remove: ({ path }) => void files.delete(path),
      list: ({ start }) => [...files.keys()].filter(path => path.startsWith(start)),
    },
    Accounts: {
      getUser: () => user,
      hasUnsent: () =>
        Object.values(Pool).some(pool => run(`SELECT 1 FROM "${pool}" WHERE _state = 'unsent'`).length > 0),
      close: () => undefined,
      removeDownloads: () => undefined,
    },
  };

  const bridge: HostBridge = {
    launch: {
      platform: 'android',
      bundlename: BundleName.Lumenfold,
      device: { uniqueId: '', name: '', type: 'Handset', hasNotch: false, version: '1.4.0', buildNumber: '' },
    },
    async call({ manager, method, parameters }, onSuccess, onFailure) {
      const methods = answers[manager as keyof Answers] as Record<string, (given: unknown) => unknown>;
      // As from another process: later, and with the fields of an object in an order of the host's own.
      const given = sorted(parameters);
      // The parameters were copied before this wait, so later changes by the caller don't reach
      // the host.
      await undefined;
      if (host.writesLeft < 1) return onFailure(failure('The app was killed.'));
      // With one write left, this write still goes through, and the next call fails, even one that
      // only reads. Resets and the rows of a download aren't counted.
      if (manager === 'DataManager' && /^(insert|set|delete)/.test(method)) host.writesLeft--;
      try {
        onSuccess(sorted(methods[method]?.(given)));
      } catch (error) {
        // A text comes from `failure` and is passed on as it is. Other errors, such as those of
        // SQLite, are wrapped with code 0.
        onFailure(typeof error === 'string' ? error : failure(String(error)));
      }
    },
    listen(event, listener) {
      if (event !== 'onNetworkChange') return () => undefined;
      listeners.add(listener as never);
      return () => void listeners.delete(listener as never);
    },
  };
  return host;
}

const failure = (ErrorMessage: string, ErrorCode = 0) =>
  JSON.stringify({ ErrorCode, ErrorMessage } satisfies HostFailure);

/** A copy of plain data in which the fields of each object are sorted by name. */
function sorted<Value>(value: Value): Value {
  // Entries keep their order, since it is that of the query. The records in them are neither
  // copied nor sorted.
  if (value instanceof Map) return new Map(value) as Value;
  if (Array.isArray(value)) return value.map(sorted) as Value;
  if (typeof value !== 'object' || !value) return value;
  const fields = Object.entries(value).sort(([one], [other]) => (one < other ? -1 : 1));
  return Object.fromEntries(fields.map(([name, held]) => [name, sorted(held)])) as Value;
}
