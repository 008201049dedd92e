/** Codes of the host. */
export enum SyncType {
  /**
   * The numbers count up from 0 and are what the host receives: `FullSync` is sent as 1. A new
   * entry in the middle would shift all that follow it.
   */
  EmptySync,
  FullSync,
  UploadOnly,
  DownloadOnly,
  DownloadBundlesOnly,
  DownloadBusinessObjectsOnly,
  UploadQueueEntriesOnly,
}

/**
 * The number goes into the JSON text of the options, so `CurrentApplication` becomes
 * `{"clientContext":1}`. `CurrentUser` is 0 and therefore falsy.
 */
export enum ClientContext {
  CurrentUser,
  CurrentApplication,
  CurrentBundle,
  CurrentModule,
}

export enum BusinessObjectPoolType {
  Standard,
  Masterdata,
  All,
}

export enum BlobRequestType {
  Upload,
  Download,
  Delete,
  PathDownload,
}

export enum ContextDataScope {
  All,
  Global,
  Application,
  Bundle,
  Module,
}

export enum DataStorageType {
  ApplicationData,
  BusinessObjects,
  Masterdata,
  BlobStorage,
  Errors,
}

export enum ErrorSeverity {
  Debug,
  Info,
  Warning,
  Error,
}

export enum LogTarget {
  Monitoring,
  File,
}

export enum MonitoringOperation {
  Create,
  Delete,
  Edit,
  Copy,
  Load,
  Unknown,
  Execute,
  Storage,
}

export const ClientEvent = {
  ON_SYNC_STATS_MESSAGE: 'onSyncStatsUpdate',
  ON_PUSH_MESSAGE: 'pushMessage',
} as const;
