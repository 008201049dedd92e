import type { EPERMISSIONS_MOBILE, IntegrationName, PoolName } from '~/schema';
import type { BlobContent, ChangeMarks } from '../protocol';
import type { RecordStore } from './records';

/** Who calls, and what an answer may draw on. */
export interface Caller {
  /** The e-mail address of the session's user; "" without a session. */
  user: string;
  /** How far the device has followed each pool. */
  since: ChangeMarks;
  /** Where the device reached the cloud, if it was over HTTP. */
  origin?: string;
  records: RecordStore;
  /** Whether a record concerns the user. */
  sees: (pool: PoolName, key: string) => boolean;
  /** Whether one of the user's roles lets the user do that. */
  may: (permission: EPERMISSIONS_MOBILE) => boolean;
  blob: (container: string, filename: string, path?: string) => BlobContent | undefined;
  /** Opens a session, which the device holds from then on. */
  signIn: (user: string) => Promise<void>;
}

/** Answers an integration call with its data, or throws a `Refusal`. */
export type Answer<Payload = never> = (payload: Payload, caller: Caller) => unknown;
export type Answers = { [Name in IntegrationName]?: Answer };

/** The server's no, with a status as in HTTP. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    message: string,
    readonly data?: unknown,
  ) {
    super(message);
  }
}
