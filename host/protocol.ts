import { Pool, type PoolName } from '~/schema';

/**
 * The requests of a device and the answers of its cloud. Both are JSON. Tests pass them by a plain call. In a browser
 * the request is the body of a POST to /cloud, and the answer is the body of its response. A line that rejects means
 * that there is no connection.
 */
export interface CloudRequest<Body = unknown> {
  path: keyof CloudPaths;
  /** The session that the last successful login opened; undefined before the first login. */
  session?: string;
  /** Tells the devices of a user apart. */
  device?: string;
  body: Body;
  /** The origin at which the device called the cloud. The cloud's HTTP server fills it in. */
  origin?: string;
}

export interface CloudAnswer<Body = unknown> {
  /** As in HTTP: 401 for a session that is unknown or has run out, 404 for what is not there. */
  status: number;
  message?: string;
  body?: Body;
}

/** Calls `onProgress` whenever a part of the answer arrives. The signal aborts a request whose answer nobody awaits any more. */
export type CloudLine = (
  request: CloudRequest,
  onProgress?: () => void,
  signal?: AbortSignal,
) => Promise<CloudAnswer>;

export interface CloudPaths {
  /**
   * Named server operations. Each gets an answer of its own, in the order of the calls.
   */
  integrations: {
    asks: { calls: IntegrationRequest[] };
    answers: { results: IntegrationResult[] };
  };
  /** Ends the session of the request: the cloud no longer accepts it. */
  logout: { asks: null; answers: null };
  /** The next page of changes that concern the user of the session. Within a pool the oldest change comes first. */
  changes: { asks: ChangesWanted; answers: ChangePage };
  /** A file's content. */
  blob: { asks: BlobAddress; answers: BlobContent };
  /** The newest version of each app bundle. The cloud answers this without a session, too. */
  bundles: { asks: null; answers: { bundles: BundleOffer[] } };
}

export interface IntegrationRequest {
  name: string;
  payload: unknown;
}

export interface IntegrationResult {
  status: number;
  message?: string;
  data?: unknown;
  /** The new session, after a login. The device uses it from then on. */
  session?: { user: string; token: string };
}

/** Up to which change the device has downloaded each pool. A pool without a mark is downloaded from its beginning. */
export type ChangeMarks = { [Pool in PoolName]?: number };

/**
 * The pool whose mark goes with an edited record: it tells which version the user saw. Changes to an asset are records of
 * their own, but the user saw the asset.
 */
export const seenPool = (pool: PoolName): PoolName => (pool === Pool.AssetUpdate ? Pool.Asset : pool);

export interface ChangesWanted {
  /** A picture isn't removed from a device that hasn't heard yet which assignments have left it. */
  since: ChangeMarks;
  /** The largest number of changes in the answer. It has fewer if they are large. */
  limit: number;
  /** Whether the device wants only pictures, or everything but pictures. Without this it gets all. */
  pictures?: boolean;
  /** The time stamps of pictures that this device has sent, by key. */
  sent?: Record<string, number>;
}

export interface ChangePage {
  /** The most important pools come first, pictures last. */
  changes: Change[];
  /** The new marks of the pools on this page. */
  next: ChangeMarks;
  /**
   * Pools whose mark the cloud doesn't know, since it was restarted. It sends them from their beginning. After the
   * last page the device drops what it had downloaded of them before and hasn't got again.
   */
  restarted: PoolName[];
  more: boolean;
}

export interface Change {
  pool: PoolName;
  key: string;
  /** The latest version, or null if the record was deleted or no longer concerns the user. */
  record: Record<string, unknown> | null;
  /** The record comes without its `Data`, since the device has sent them itself. */
  isSent?: true;
}

export interface BlobAddress {
  containername: string;
  path: string;
  filename: string;
}

export interface BlobContent {
  base64Data: string;
  mimeType: string;
}

export interface BundleOffer {
  applicationId: string;
  bundlename: string;
  version: string;
}
