import type { PoolName } from '~/schema';

/**
 * What a device and its cloud say to each other: JSON both ways, by a plain call in tests, over HTTP in a browser.
 * There the request is the body of a POST to /cloud, and the answer that of its response.
 * A line that rejects means that there is no connection.
 */
export interface CloudRequest<Body = unknown> {
  path: keyof CloudPaths;
  /** The session that the last successful login gave; none before it. */
  session?: string;
  body: Body;
  /** Where the cloud was reached; its HTTP server tells it. */
  origin?: string;
}

export interface CloudAnswer<Body = unknown> {
  /** As in HTTP: 401 for a session that is unknown or has run out, 404 for what is not there. */
  status: number;
  message?: string;
  body?: Body;
}

export type CloudLine = (request: CloudRequest) => Promise<CloudAnswer>;

export interface CloudPaths {
  /**
   * Named server operations, each answered for itself and in order. With uploads the device tells how far it has
   * followed the cloud, and by that what its user saw when changing a record.
   */
  integrations: {
    asks: { calls: IntegrationRequest[]; since?: ChangeMarks };
    answers: { results: IntegrationResult[] };
  };
  /** Ends the session of the request: the cloud no longer accepts it. */
  logout: { asks: null; answers: null };
  /** The next page of what changed for the user of the session; within a pool the oldest change first. */
  changes: { asks: { since: ChangeMarks; limit: number }; answers: ChangePage };
  /** A file's content. */
  blob: { asks: BlobAddress; answers: BlobContent };
  /** The app bundles on offer, newest version each; answered without a session, too. */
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
  /** Given by a login: whose session the device holds from now on. */
  session?: { user: string; token: string };
}

/** How far the device has followed each pool. A pool without a mark is asked for from its beginning. */
export type ChangeMarks = { [Pool in PoolName]?: number };

export interface ChangePage {
  /**
   * At most as many as the limit asked for. A record as it stands now; null when it is gone or no longer concerns
   * the user.
   */
  changes: { pool: PoolName; key: string; record: Record<string, unknown> | null }[];
  /** The new marks of the pools on this page. */
  next: ChangeMarks;
  /**
   * Pools whose mark the cloud doesn't know, since it was started anew. It sends them from their beginning, and
   * what the device has downloaded of them before no longer counts.
   */
  restarted: PoolName[];
  more: boolean;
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
