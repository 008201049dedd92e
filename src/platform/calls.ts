import type { PoolName } from '~/schema';
import type { BusinessObjectPoolType, ClientContext, SyncType } from './codes';
import type { BlobEntry, BlobKey, BOCountQuery, BOQuery, IntegrationCallData, SyncOptions } from './requests';

/**
 * All calls to the host, with their parameters and answers. Both the app and the host use these types. `Refused` marks
 * calls that the app never makes and the host refuses. Only their parameters are listed.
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

  /** Stored texts and files. The functions for them are in `~/device`. */
  Storage: KeyValueStore;
  SecureStorage: KeyValueStore;
  /** Files by path. The content is base64 text, or null if there is no file. */
  Files: {
    read(given: { path: string }): string | null;
    write(given: { path: string; content: string }): void;
    exists(given: { path: string }): boolean;
    remove(given: { path: string }): void;
    /** The paths that begin so. */
    list(given: { start: string }): string[];
  };
  /** There is no call to open an account: the host does so after a login. */
  Accounts: {
    getUser(): string;
    hasUnsent(): boolean;
    close(): void;
    removeDownloads(): void;
  };
}

/** Events that the host reports. */
export interface HostEvents {
  onSyncStatsUpdate: unknown;
  pushMessage: unknown;
  /** Whether the device has a connection now. */
  onNetworkChange: boolean;
  onAppStateChange: AppState;
  /** The host has stopped and answers no more calls, except for a restart. */
  onHostEnd: undefined;
}

export type AppState = 'active' | 'background';

/** The properties with which a bundle is started. They don't change while it runs. */
export interface LaunchProperties {
  platform: 'android' | 'ios' | 'windows';
  /** The running app bundle; null for the start-up bundle, which the host runs first. */
  bundlename: string | null;
  device: DeviceInfo;
  /** The ground of all maps. Without it they show their pins on plain ground. */
  mapTiles?: MapTiles;
}

interface MapTiles {
  /** The address of a tile, with "{z}", "{x}" and "{y}" for its zoom and its place. */
  address: string;
  /** Whose map it is. The text stands on the map as a link. */
  credit: string;
  creditLink: string;
}

export interface DeviceInfo {
  uniqueId: string;
  name: string;
  type: 'Handset' | 'Tablet';
  hasNotch: boolean;
  /** The version of the installed host app, not of the bundle. */
  version: string;
  buildNumber: string;
}

/**
 * A failure of the host. The code 401 means that the cloud no longer accepts the session. With the code 0 only the
 * message describes the failure.
 */
export interface HostFailure {
  ErrorCode?: number;
  ErrorMessage?: string;
}

/** A value as JSON text. */
export type Json<Value> = string & { readonly json?: Value };

/** A call that the app never makes. */
type Refused<Given = void> = (given: Given) => never;

export type StoredRecord = Record<string, unknown>;
type RecordAddress = { poolname: PoolName; applicationname: string | null; key: string };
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
  /** Whether the call failed before it reached the server. `errorMessage` tells why. */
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
