/**
 * What a device and its cloud say to each other: JSON both ways, over HTTP in a browser and by a plain call in Node.
 * A line that rejects means that there is no connection.
 */
export interface CloudRequest<Body = unknown> {
  path: keyof CloudPaths;
  /** The session that the last successful login gave; none before it. */
  session?: string;
  body: Body;
}

export interface CloudAnswer<Body = unknown> {
  /** As in HTTP: 401 for a session that is unknown or has run out, 404 for what is not there. */
  status: number;
  message?: string;
  body?: Body;
}

export type CloudLine = (request: CloudRequest) => Promise<CloudAnswer>;

export interface CloudPaths {
  /** Named server operations, each answered for itself and in order. */
  integrations: { asks: { calls: IntegrationRequest[] }; answers: { results: IntegrationResult[] } };
  /** The next page of what changed in a pool for the user of the session, oldest change first. */
  changes: { asks: { pool: string; since: number; limit: number }; answers: ChangePage };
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

export interface ChangePage {
  /** A record as it stands now; null when it is gone or no longer concerns the user. */
  changes: { key: string; record: Record<string, unknown> | null }[];
  /** What to ask for next time. 0 asks for everything from the beginning. */
  next: number;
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
