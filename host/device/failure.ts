import type { HostFailure, Json } from '~/platform';

/** A failed call. The app has a text for each code; with code 0 it shows the message. */
export class Failure extends Error {
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message);
  }
}

/**
 * The device has no room for what was to be stored. The number is the one by which systems call this; no status of the
 * cloud can be equal to it.
 */
export const diskFull = () => new Failure(28, 'The storage of this device is full.');
export const noConnection = () => new Failure(455, 'The cloud cannot be reached.');
export const nobodyLoggedIn = () => new Failure(401, 'Nobody is logged in.');
/** This is no 401, which would end the session of a user who has logged in since. */
export const sessionEnded = () => new Failure(0, 'The user has logged in or out meanwhile.');
export const noSuchBundle = (name: string) =>
  new Failure(250, `There is no bundle "${name}" on this device.`);

/** The form in which a failure reaches the app. */
export const toFailureText = (error: unknown): Json<HostFailure> =>
  JSON.stringify({
    ErrorCode: error instanceof Failure ? error.code : 0,
    ErrorMessage: error instanceof Error ? error.message : String(error),
  } satisfies HostFailure);
