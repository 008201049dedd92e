/*
 * Turns typed method calls into calls to the host. Each method passes the manager's name, the
 * host's method name and, where there are arguments, one record of named parameters to `ask`, and
 * it returns a promise of the answer. Sync options and integration calls travel as JSON text,
 * while queries, records and context values are handed over as they are. Syncs and integration
 * calls check their context before they ask, and blob answers are filled up to complete entries on
 * the way back. Nothing is stored here between calls.
 */
import type { PoolName } from '~/schema';
import { ask, VERSION } from './ask';
import type { Json, StoredRecord } from './calls';
import { type BusinessObjectPoolType, ClientContext, type SyncType } from './codes';
import type { BlobEntry, BlobKey, BOCountQuery, BOQuery, IntegrationCallData, SyncOptions } from './requests';

const json = <Value>(value: Value): Json<Value> => JSON.stringify(value);
/**
 * Missing options are sent as a real null, not as the text "null". An empty object is still truthy
 * and becomes "{}". Fields that are undefined drop out of the text, as `JSON.stringify` leaves
 * them out.
 */
const jsonOrNull = <Value>(value?: Value | null): Json<Value> | null => (value ? json(value) : null);

/** Syncs and integration calls can only run for the user or the whole application. */
function refuseContext(options: SyncOptions | null | undefined, method: string) {
  // Without options or without a context this is undefined, which passes.
  const context = options?.clientContext;
  // Compares with the two refused values instead of testing for truthiness, since `CurrentUser` is
  // 0 and has to pass.
  if (context !== ClientContext.CurrentBundle && context !== ClientContext.CurrentModule) return;
  // Throws a plain string, not an `Error`. So a caller has to compare the text itself, such as
  // "ClientContext value=2 is not supported in startSync().", and finds no `message` or stack on
  // it.
  throw `ClientContext value=${context} is not supported in ${method}().`;
}

/**
 * Picks exactly these four fields, so further properties of the object passed as a key don't reach
 * the host. The defaults replace undefined: a key without a file name is sent with `filename:
 * null`.
 */
const fullBlobKey = ({ containername, path, filename = null, applicationname = null }: BlobKey) => ({
  containername,
  path,
  filename,
  applicationname,
});

/**
 * Completes an answer of the host so that a field it leaves out reads as null, or as an empty text
 * for the container and the path.
 */
function blobEntryParser(answer: Partial<BlobEntry> | undefined): BlobEntry | undefined {
  // No answer stays undefined. Otherwise a missing blob would look like an entry with empty
  // fields.
  if (!answer) return undefined;
  // The answer is spread last, so its fields win over the defaults. Spread first, it would be
  // overwritten by them.
  return {
    applicationname: null,
    containername: '',
    path: '',
    filename: null,
    mimeType: null,
    metaData: null,
    ttl: null,
    base64Data: null,
    dataPath: null,
    timestamp: null,
    ...answer,
  };
}

export const SyncManager = {
  NAME: 'SyncManager',
  VERSION,

  isNetworkAvailable: () => ask('SyncManager', 'isNetworkAvailable'),

  /** Resolves when the sync has ended. */
  async startSync(syncType: SyncType, syncOptions?: SyncOptions | null) {
    // Has to come before `ask`, so that a refused sync never reaches the host. Since the method is
    // async, the throw arrives as a rejection of the promise and not at the call itself.
    refuseContext(syncOptions, 'startSync');
    return ask('SyncManager', 'startSync', { syncType, syncOptions: jsonOrNull(syncOptions) });
  },

  // Wraps the single call into a list, because the host takes a list here too. Without a call the
  // list is empty and "[]" is sent.
  async callIntegration(
    callData?: IntegrationCallData | null,
    syncNewAssignments = false,
    syncOptions?: SyncOptions | null,
  ) {
    // Names the method as callers know it. The host's own name, used below, differs.
    refuseContext(syncOptions, 'callIntegration');
    return ask('SyncManager', 'callIntegrationWithAppname', {
      integrationCallDatas: json(callData ? [callData] : []),
      syncNewAssignments,
      syncOptions: jsonOrNull(syncOptions),
    });
  },

  /** Answers one response for each call, in the order of the calls. */
  async callIntegrations(
    callDatas: IntegrationCallData[],
    syncNewAssignments = false,
    syncOptions?: SyncOptions | null,
  ) {
    refuseContext(syncOptions, 'callIntegrations');
    // An empty list isn't answered here: the host is asked all the same, with "[]".
    return ask('SyncManager', 'callIntegrationsWithAppname', {
      integrationCallDatas: json(callDatas),
      syncNewAssignments,
      syncOptions: jsonOrNull(syncOptions),
    });
  },

  isInitialSyncSuccessful: () => ask('SyncManager', 'isInitialSyncSuccessful'),

  // Without a number the parameter is sent as null and isn't left out. The unit is seconds.
  setDefaultSyncReadTimeout: (seconds: number | null = null) =>
    ask('SyncManager', 'setDefaultSyncReadTimeout', { syncReadTimeoutInSeconds: seconds }),

  setDefaultSyncTimeout: (seconds: number | null = null) =>
    ask('SyncManager', 'setDefaultSyncTimeout', { syncTimeoutInSeconds: seconds }),

  // Has to await the answer, since the parser works on the entry and not on its promise. A failure
  // of `ask` skips the parser and rejects for the caller.
  downloadBlob: async (key: BlobKey, asBase64 = false, syncOptions?: SyncOptions | null) =>
    blobEntryParser(
      await ask('SyncManager', 'downloadBlob', {
        ...fullBlobKey(key),
        asBase64,
        syncOptions: jsonOrNull(syncOptions),
      }),
    ),
};

export const BundleManager = {
  NAME: 'BundleManager',
  VERSION,

  listMainMenuBundles: () => ask('BundleManager', 'listMainMenuBundles'),
  startMainMenuBundle: (applicationId: string, bundlename: string) =>
    ask('BundleManager', 'startMainMenuBundle', { applicationId, bundlename }),
  // Optional arguments that are left out stay undefined here, unlike in `getBundleVersion`, where
  // they become null.
  callBundle: (bundlename: string, targetListenername?: string, contextData?: unknown) =>
    ask('BundleManager', 'callBundle', { bundlename, targetListenername, contextData }),
  /** Without a name this answers the version of the running bundle. */
  getBundleVersion: (bundlename: string | null = null, applicationname: string | null = null) =>
    ask('BundleManager', 'getBundleVersion', { bundlename, applicationname }),
  getBundleUpdateVersion: (bundlename: string | null = null, applicationname: string | null = null) =>
    ask('BundleManager', 'getBundleUpdateVersion', { bundlename, applicationname }),
  /** Whether a downloaded update waits for a restart. */
  getBundleUpdateNotification: () => ask('BundleManager', 'getBundleUpdateNotification'),
  restartCurrentBundle: () => ask('BundleManager', 'restartCurrentBundle'),
  getCurrentBundleFilePath: () => ask('BundleManager', 'getCurrentBundleFilePath'),
};

export const UtilsManager = {
  NAME: 'UtilsManager',
  VERSION,

  generateUUID: () => ask('UtilsManager', 'generateUUID'),
};

/**
 * Records, blobs and context values on the device. A logout waits for a write started here, which
 * the session's test shows with `insertOrUpdateBusinessObject`.
 */
export const DataManager = {
  NAME: 'DataManager',
  VERSION,

  queryBusinessObject: (poolname: PoolName, applicationname: string | null, key: string) =>
    ask('DataManager', 'queryBusinessObject', { poolname, applicationname, key }),
  /** Answers records by their key, in the requested order. With joins each answer is `{ PoolName: record, … }`. */
  queryBusinessObjects: (query: BOQuery) => ask('DataManager', 'queryBusinessObjects', query),
  // The query itself is the record of parameters, so the names of its fields are those that the
  // host reads.
  countBusinessObjects: (query: BOCountQuery) => ask('DataManager', 'countBusinessObjects', query),
  // An undefined application name becomes null, but an empty text is kept, since `??` replaces
  // nothing else. The record is passed as an object and not as JSON text.
  insertOrUpdateBusinessObject: (
    poolname: PoolName,
    applicationname: string | null | undefined,
    key: string,
    record: StoredRecord,
  ) =>
    ask('DataManager', 'insertOrUpdateBusinessObject', {
      poolname,
      applicationname: applicationname ?? null,
      key,
      record,
    }),
  deleteBusinessObject: (poolname: PoolName, applicationname: string | null | undefined, key: string) =>
    ask('DataManager', 'deleteBusinessObject', { poolname, applicationname: applicationname ?? null, key }),
  getBusinessObjectTablename: (poolname: PoolName, applicationname: string | null = null) =>
    ask('DataManager', 'getBusinessObjectTablename', { poolname, applicationname }),
  listBusinessObjectPools: (context: ClientContext) =>
    ask('DataManager', 'listBusinessObjectPools', { context }),
  resetBusinessObjectPools: (
    context: ClientContext,
    poolType: BusinessObjectPoolType,
    flag: boolean,
    pools: { poolname: PoolName }[],
  ) => ask('DataManager', 'resetBusinessObjectPools', { context, poolType, flag, pools }),

  // Completes the entry just as `downloadBlob` does, but asks another manager and has no default
  // for `asBase64`.
  getBlob: async (key: BlobKey, asBase64: boolean) =>
    blobEntryParser(await ask('DataManager', 'getBlob', { ...fullBlobKey(key), asBase64 })),
  deleteBlob: (key: BlobKey, _flag?: boolean, _options?: unknown) =>
    ask('DataManager', 'deleteBlob', fullBlobKey(key)),
  addBlobRequest: (blobRequest: unknown) => ask('DataManager', 'addBlobRequest', { blobRequest }),

  resetCurrentUserBusinessObjectData: () => ask('DataManager', 'resetCurrentUserBusinessObjectData'),
  resetBlobStorage: () => ask('DataManager', 'resetBlobStorage'),

  setGlobalContextData: (key: string, value: unknown) =>
    ask('DataManager', 'setGlobalContextData', { key, value }),
  getGlobalContextData: (key: string) => ask('DataManager', 'getGlobalContextData', { key }),
  deleteGlobalContextData: (key: string) => ask('DataManager', 'deleteGlobalContextData', { key }),
};

export const LogManager = {
  NAME: 'LogManager',
  VERSION,

  /** Writes the text to the host's error log. */
  error: (message: string) => ask('LogManager', 'error', { message }),
};
