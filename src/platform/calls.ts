import type { PoolName } from '~/schema';
import type { BusinessObjectPoolType, ClientContext, SyncType } from './codes';
import type { BlobEntry, BlobKey, BOCountQuery, BOQuery, IntegrationCallData, SyncOptions } from './requests';

/**
 * Every call that the host knows: what it is given and what it answers. The app asks and the host answers by these
 * same types. Of the calls that the app never makes only their shape is kept; the host refuses them.
 */
export interface HostCalls {
  SyncManager: {
    isNetworkAvailable(): boolean;
    startSync(given: { syncType: SyncType; syncOptions: Json<SyncOptions> | null }): void;
    callIntegrationWithAppname(given: IntegrationCalls): CallIntegrationResponse | undefined;
    callIntegrationsWithAppname(given: IntegrationCalls): CallIntegrationResponse[];
    isInitialSyncSuccessful(): boolean;
    setDefaultSyncReadTimeout(given: { syncReadTimeoutInSeconds: number | null }): void;
    setDefaultSyncTimeout(given: { syncTimeoutInSeconds: number | null }): void;
    downloadBlob(
      given: FullBlobKey & { asBase64: boolean } & WithSyncOptions,
    ): Partial<BlobEntry> | undefined;

    cancelSync: Refused;
    isLastSyncSuccessful: Refused;
    getLastSyncSuccessfulTimestamp: Refused<{ syncType: SyncType | null }>;
    getLastSyncAttemptTimestamp: Refused<{ syncType: SyncType | null }>;
    uploadBlob: Refused<{ blobEntry: Json<BlobEntry>; addToLocalBlobStorage: boolean } & WithSyncOptions>;
    deleteBlob: Refused<FullBlobKey & { deleteFromLocalBlobStorage: boolean }>;
    downloadBlobs: Refused<Omit<FullBlobKey, 'filename'> & WithSyncOptions>;
    synchronizeBlobRequests: Refused<{ filters: Json<unknown[]> } & WithSyncOptions>;
    uploadQueueEntries: Refused<{ filters: Json<unknown[]>; syncUntilEmpty: boolean } & WithSyncOptions>;
    setDefaultMaxNumQueueEntryUploads: Refused<{ maxNumQueueEntryUploads: number | null }>;
    setDefaultSyncConnectTimeout: Refused<{ syncConnectTimeoutInSeconds: number | null }>;
    setDefaultMaxNumLogMessageUploads: Refused<{ maxNumLogMessageUploads: number | null }>;
  };

  BundleManager: {
    listMainMenuBundles(): Bundle[];
    startMainMenuBundle(given: Bundle): void;
    callBundle(given: { bundlename: string; targetListenername?: string; contextData?: unknown }): void;
    getBundleVersion(given: BundleAddress): string | undefined;
    getBundleUpdateVersion(given: BundleAddress): string | undefined;
    getBundleUpdateNotification(): boolean;
    restartCurrentBundle(): void;
    getCurrentBundleFilePath(): string;

    getAutostartBundle: Refused;
    getBundleVersionInfo: Refused;
    callTrigger: Refused;
    callPrevious: Refused;
    listListeners: Refused;
    listTriggers: Refused;
    callNext: Refused;
    finish: Refused;
    finishAll: Refused;
    handleAutostartBundle: Refused;
    getBundleUpdateVersionInfo: Refused;
    isBundleUpdateAvailable: Refused;
    commitBundleUpdate: Refused;
  };

  UtilsManager: {
    generateUUID(): string;
  };

  DataManager: {
    queryBusinessObject(given: RecordAddress): StoredRecord | undefined;
    queryBusinessObjects(given: BOQuery): Map<string, StoredRecord>;
    countBusinessObjects(given: BOCountQuery): number;
    insertOrUpdateBusinessObject(given: RecordAddress & { record: StoredRecord }): void;
    deleteBusinessObject(given: RecordAddress): void;
    getBusinessObjectTablename(given: { poolname: PoolName; applicationname: string | null }): string;
    listBusinessObjectPools(given: { context: ClientContext }): { poolname: PoolName }[];
    resetBusinessObjectPools(given: {
      context: ClientContext;
      poolType: BusinessObjectPoolType;
      flag: boolean;
      pools: { poolname: PoolName }[];
    }): void;
    getBlob(given: FullBlobKey & { asBase64: boolean }): Partial<BlobEntry> | undefined;
    deleteBlob(given: FullBlobKey): void;
    resetCurrentUserBusinessObjectData(): void;
    resetBlobStorage(): void;
    setGlobalContextData(given: { key: string; value: unknown }): void;
    getGlobalContextData(given: { key: string }): unknown;
    deleteGlobalContextData(given: { key: string }): void;

    addBlobRequest: Refused<{ blobRequest: unknown }>;
  };

  LogManager: {
    error(given: { message: string }): void;
  };

  AppManager: {
    getClientVersion: Refused;
    resetClient: Refused;
    listClouds: Refused;
    selectCloud: Refused;
    getCloudName: Refused;
    getApplicationReferences: Refused;
    getPushRegistrations: Refused;
    getOpenSourcePackages: Refused;
  };

  BackupManager: {
    getBackupVersions: Refused;
    createBackup: Refused;
    deleteBackup: Refused;
    restoreBackup: Refused;
    listBackups: Refused;
  };

  ServiceManager: {
    callFunction: Refused<{ bundlename: string; functionname: string; params: unknown }>;
    startService: Refused<{ servicename: string; packagename: string; jsonparams: string }>;
    stopService: Refused<{ servicename: string }>;
  };

  /** What a phone offers besides; `~/device` asks for it. */
  Storage: KeyValueStore;
  SecureStorage: KeyValueStore;
  /** Files by their paths, their contents as base64 text; null where there is none. */
  Files: {
    read(given: { path: string }): string | null;
    write(given: { path: string; content: string }): void;
    getSize(given: { path: string }): number | null;
    remove(given: { path: string }): void;
  };
  /** The host opens an account itself, with the session that a login gave. */
  Accounts: {
    getUser(): string;
    close(): void;
    removeDownloads(): void;
  };
}

/** What the host tells without being asked. */
export interface HostEvents {
  onSyncStatsUpdate: unknown;
  pushMessage: unknown;
  /** Whether the device has a connection from now on. */
  onNetworkChange: boolean;
  onAppStateChange: AppState;
}

export type AppState = 'active' | 'background';

/** What a bundle is started with; it doesn't change while the bundle runs. */
export interface LaunchProperties {
  platform: 'android' | 'ios' | 'windows';
  /** The app bundle to run; null for the start-up bundle, which the host runs first. */
  bundlename: string | null;
  device: DeviceInfo;
}

export interface DeviceInfo {
  uniqueId: string;
  name: string;
  type: 'Handset' | 'Tablet';
  hasNotch: boolean;
  /** Of the installed host app, not of the bundle that it runs. */
  version: string;
  buildNumber: string;
}

/**
 * Why the host failed, as JSON text. The code 401 says that the cloud no longer accepts the session;
 * with 0 the message says it all.
 */
export interface HostFailure {
  ErrorCode?: number;
  ErrorMessage?: string;
}

/** The JSON text of such a value. */
export type Json<Value> = string & { readonly json?: Value };

/** A call that the app never makes. */
type Refused<Given = void> = (given: Given) => never;

export type StoredRecord = Record<string, unknown>;
export type RecordAddress = { poolname: PoolName; applicationname: string | null; key: string };
export type FullBlobKey = { [Part in keyof BlobKey]-?: Exclude<BlobKey[Part], undefined> };
export type Bundle = { applicationId: string; bundlename: string };

type BundleAddress = { bundlename: string | null; applicationname: string | null };
type WithSyncOptions = { syncOptions: Json<SyncOptions> | null };
type IntegrationCalls = {
  integrationCallDatas: Json<IntegrationCallData[]>;
  syncNewAssignments: boolean;
} & WithSyncOptions;

export interface CallIntegrationResponse {
  integrationCallResult: IntegrationCallResult;
}

export interface IntegrationCallResult {
  /** The call didn't get as far as the server, for the reason that `errorMessage` tells. */
  hasError: boolean;
  errorMessage: string;
  /** The server's answer, with a status as in HTTP. */
  responseObject?: { status: number; message?: string; data?: unknown };
}

interface KeyValueStore {
  getItem(given: { key: string }): string | null;
  setItem(given: { key: string; value: string }): void;
  removeItem(given: { key: string }): void;
}
