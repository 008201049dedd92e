import { type CallIntegrationResponse, IntegrationCallDataBuilder, SyncManager } from '~/platform';
import type { IntegrationName } from '~/schema';
import { isAuthenticationError } from './helpers/errors';
import { logFailure } from './log';
import { hideSecrets, withoutSecrets } from './secrets';
import { store } from './store';

/** The server's no, or no answer from it (without a status). The message is plain text, to be shown as it is. */
export class IntegrationError extends Error {
  constructor(
    message: string,
    readonly status?: number,
    readonly data?: unknown,
  ) {
    super(hideSecrets(message));
  }
}

export const Integration = {
  /**
   * Runs a named operation of the cloud and answers its data. Rejects with an `IntegrationError`, or with the host's
   * error text when the host couldn't call. Set the flag when the answer brings new work: the host then fetches it.
   */
  async call<Answer = unknown>(
    name: IntegrationName,
    payload: unknown,
    syncNewAssignments = false,
  ): Promise<Answer> {
    const response = await SyncManager.callIntegration(callData(name, payload), syncNewAssignments).catch(
      rethrow,
    );
    // The payload may hold a password, and the message is shown and logged.
    if (!response) throw new IntegrationError(`No response, integration: ${name}`);
    return withoutSecrets(readResponse(response) ?? {}) as Answer;
  },
};

export const callData = (name: IntegrationName, payload: unknown) =>
  new IntegrationCallDataBuilder(name).setPayload(payload).build();

/** Passes the host's failure on; a refused session ends here, too. */
export function rethrow(failure: unknown): never {
  if (isAuthenticationError(failure)) signOut();
  throw failure;
}

/** The server's data, or an error when it said no. */
export function readResponse(response: CallIntegrationResponse | undefined): unknown {
  const { hasError, errorMessage, responseObject } = response?.integrationCallResult ?? {};
  if (hasError || !responseObject) throw new IntegrationError(errorMessage || 'ErrorIntegrationCall');

  const { status = 200, message, data } = responseObject;
  if (status < 300) return data;
  if (status === 401) signOut();
  const reason = message || (data as { message?: string } | undefined)?.message || 'ErrorResponse';
  throw new IntegrationError(reason, status, data);
}

/** The cloud no longer accepts the session. Whoever made the call hears of it besides. */
const signOut = () =>
  store.dispatch.app.logoutUser(false).catch(failure => logFailure('Cannot log out: ', failure));
