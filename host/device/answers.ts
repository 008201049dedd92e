import { type HostCalls, type LaunchProperties, type StoredRecord, SyncType } from '~/platform';
import { Pool } from '~/schema';
import type { IntegrationResult } from '../protocol';
import type { Accounts } from './accounts';
import type { Bundles } from './bundles';
import { bodyOf, type Connection, defaultTimeouts } from './connection';
import { nobodyLoggedIn, noConnection, noSuchBundle } from './failure';
import { type IntegrationCalls, isLogin, isUpload, parse, toResponse } from './integrations';
import type { Found } from './pools/found';
import type { Secrets } from './secrets';
import { upload } from './uploads';
import type { Values } from './values';

/** The calls that the host answers, with the types of the app's own table. Calls that the host refuses are left out. */
type Answers = {
  [Manager in keyof HostCalls as keyof AnswersOf<HostCalls[Manager]> extends never
    ? never
    : Manager]: AnswersOf<HostCalls[Manager]>;
};
type AnswersOf<Calls> = {
  [Method in keyof Calls as AnswerTo<Calls[Method]> extends never ? never : Method]: AnswerTo<Calls[Method]>;
};
type AnswerTo<Call> = Call extends (...given: infer Given) => infer Answer
  ? [Answer] extends [never]
    ? never
    : (...given: Given) => Sent<Answer> | Promise<Sent<Answer>>
  : never;

/** The bridge makes records of what a query found. */
type Sent<Answer> = Answer extends Map<string, StoredRecord> ? Found : Answer;

interface Parts {
  accounts: Accounts;
  bundles: Bundles;
  connection: Connection;
  /** The name changes when the app follows the start-up bundle. */
  running: Pick<LaunchProperties, 'platform' | 'bundlename'>;
  start: (bundlename: string | null) => void;
  log: (message: string) => void;
  globals: Values;
  /** Holds the variables that the app encrypts with a key from the secure storage. */
  credentials: Values;
  storage: Values;
  secrets: Secrets;
}

export function createAnswers(parts: Parts): Answers {
  const { accounts, bundles, connection, running, start, log, globals, credentials, storage, secrets } =
    parts;

  const variables = (key: string) =>
    ['password', 'identityProviderAuth'].includes(key) ? credentials : globals;

  function account() {
    const account = accounts.current();
    if (!account) throw nobodyLoggedIn();
    return account;
  }

  async function integrate({ integrationCallDatas, syncNewAssignments }: IntegrationCalls) {
    const calls = parse(integrationCallDatas);
    if (!calls.length) return [];

    const caller = accounts.current();
    const takeSession = calls.some(isLogin) ? accounts.beginLogin() : undefined;
    async function send(): Promise<IntegrationResult[]> {
      const asked = calls.map(({ integrationInName: name, payload }) => ({ name, payload }));
      // A login may take longer than the session in which it began.
      const answer = await (caller && !takeSession
        ? caller.ask('integrations', { calls: asked })
        : connection.ask('integrations', { calls: asked }, caller?.session));
      return answer.body?.results ?? calls.map(() => answer);
    }
    const results = await (caller && calls.every(isUpload) ? upload(caller, calls) : send());

    const session = results.find(result => result.session)?.session;
    if (session) await takeSession?.(session);
    if (syncNewAssignments && results.some(({ status }) => status < 300)) {
      // The calls have succeeded even if this sync fails: the next one makes up for it.
      await accounts.sync(SyncType.DownloadBusinessObjectsOnly).catch(error => log(String(error)));
    }
    return results.map(toResponse);
  }

  function startBundle(name: string) {
    if (bundles.version(name) === undefined) throw noSuchBundle(name);
    start(name);
  }

  return {
    SyncManager: {
      isNetworkAvailable: connection.isConnected,
      async startSync({ syncType }) {
        // Some kinds of sync do nothing, but they must not report success without a connection either.
        if (!(await connection.isConnected())) throw noConnection();
        return accounts.sync(syncType);
      },
      callIntegrationWithAppname: async given => (await integrate(given))[0],
      callIntegrationsWithAppname: integrate,
      // The first sync downloads the app's bundle.
      isInitialSyncSuccessful: () => bundles.list().length > 0,
      setDefaultSyncReadTimeout({ syncReadTimeoutInSeconds }) {
        connection.timeouts.read = syncReadTimeoutInSeconds ?? defaultTimeouts.read;
      },
      setDefaultSyncTimeout({ syncTimeoutInSeconds }) {
        connection.timeouts.sync = syncTimeoutInSeconds ?? defaultTimeouts.sync;
      },
      async downloadBlob({ asBase64, syncOptions, ...key }) {
        const { ask, holdings } = account();
        const { syncReadTimeoutInSeconds } = syncOptions ? parse(syncOptions) : {};
        const seconds = syncReadTimeoutInSeconds ?? undefined;
        const answer = await ask('blob', { ...key, filename: key.filename ?? '' }, seconds);
        // Many stores of files answer 403 for one that doesn't exist.
        if ([403, 404, 410].includes(answer.status)) return undefined;
        holdings.blobs.write(key, bodyOf(answer));
        return holdings.blobs.read(key, asBase64);
      },
    },

    BundleManager: {
      listMainMenuBundles: bundles.list,
      startMainMenuBundle: ({ bundlename }) => startBundle(bundlename),
      callBundle: ({ bundlename }) => startBundle(bundlename),
      getBundleVersion: ({ bundlename }) => bundles.version(bundlename ?? running.bundlename),
      getBundleUpdateVersion: ({ bundlename }) => bundles.updateVersion(bundlename ?? running.bundlename),
      getBundleUpdateNotification: bundles.hasUpdate,
      restartCurrentBundle: () => start(running.bundlename),
      getCurrentBundleFilePath: () =>
        running.platform === 'windows'
          ? `C:\\Apps\\LocalState\\bundles\\${running.bundlename}`
          : `/bundles/${running.bundlename}`,
    },

    UtilsManager: { generateUUID: () => crypto.randomUUID() },

    DataManager: {
      queryBusinessObject: ({ poolname, key }) => account().holdings.pools.read(poolname, key),
      queryBusinessObjects: query => account().holdings.pools.select(query),
      countBusinessObjects: query => account().holdings.pools.count(query),
      insertOrUpdateBusinessObject: ({ poolname, key, record }) =>
        account().holdings.pools.write(poolname, key, record),
      deleteBusinessObject: ({ poolname, key }) => account().holdings.pools.delete(poolname, key),
      getBusinessObjectTablename: ({ poolname }) => poolname,
      listBusinessObjectPools: () => Object.values(Pool).map(poolname => ({ poolname })),
      resetBusinessObjectPools({ pools: emptied }) {
        const { transfer, holdings } = account();
        return transfer(() => holdings.pools.reset(emptied.map(({ poolname }) => poolname)));
      },
      getBlob: ({ asBase64, ...key }) => account().holdings.blobs.read(key, asBase64),
      deleteBlob: key => account().holdings.blobs.delete(key),
      resetCurrentUserBusinessObjectData() {
        const { transfer, holdings } = account();
        return transfer(holdings.pools.clear);
      },
      resetBlobStorage: () => account().holdings.blobs.clear(),
      setGlobalContextData: ({ key, value }) => variables(key).set(key, JSON.stringify(value ?? null)),
      getGlobalContextData({ key }) {
        // Variables whose name ends with a user's address hold that user's unsent work. They need a login.
        if (/~.+@/.test(key)) account();
        return JSON.parse(variables(key).get(key) ?? 'null') ?? undefined;
      },
      deleteGlobalContextData: ({ key }) => variables(key).remove(key),
    },

    LogManager: { error: ({ message }) => log(message) },

    Storage: {
      getItem: ({ key }) => storage.get(key),
      setItem: ({ key, value }) => storage.set(key, value),
      removeItem: ({ key }) => storage.remove(key),
    },
    SecureStorage: {
      getItem: ({ key }) => secrets.get(key),
      setItem: ({ key, value }) => secrets.set(key, value),
      removeItem: ({ key }) => secrets.remove(key),
    },
    Files: {
      read: ({ path }) => account().holdings.files.read(path),
      write: ({ path, content }) => account().holdings.files.write(path, content),
      exists: ({ path }) => account().holdings.files.exists(path),
      remove: ({ path }) => account().holdings.files.remove(path),
      list: ({ start }) => account().holdings.files.list(start),
    },
    Accounts: {
      getUser: () => accounts.current()?.user ?? '',
      hasUnsent: () => account().holdings.pools.hasUnsent(),
      close: accounts.close,
      removeDownloads: accounts.removeDownloads,
    },
  };
}
