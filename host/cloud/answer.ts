import type { EPERMISSION_LEVEL, EPERMISSIONS_MOBILE, IntegrationName, PoolName } from '~/schema';
import type { BlobContent } from '../protocol';
import type { RecordStore } from './records';

/** The user and the device that make a call, and what an answer can use. */
export interface Caller {
  /** The e-mail address of the session's user; "" without a session. */
  user: string;
  /** The device's id; undefined for one that doesn't tell. */
  device?: string;
  /** The origin at which the device called the cloud, if the call came over HTTP. */
  origin?: string;
  records: RecordStore;
  /** Whether a record concerns the user. */
  sees: (pool: PoolName, key: string) => boolean;
  /** Whether one of the user's roles grants the permission, at the level for writing unless told otherwise. */
  may: (permission: EPERMISSIONS_MOBILE, level?: EPERMISSION_LEVEL) => boolean;
  blob: (container: string, filename: string, path?: string) => BlobContent | undefined;
  /** Opens a session, which the device holds from then on. */
  signIn: (user: string) => Promise<void>;
}

/** Answers an integration call with its data, or throws a `Refusal`. */
export type Answer<Payload = never> = (payload: Payload, caller: Caller) => unknown;
export type Answers = { [Name in IntegrationName]?: Answer };

/** Thrown by an answer that refuses the call. The status is one of HTTP. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    message: string,
    readonly data?: unknown,
  ) {
    super(message);
  }
}
