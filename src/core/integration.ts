import {
  type CallIntegrationResponse,
  IntegrationCallDataBuilder,
  perSession,
  SyncManager,
} from '~/platform';
import { IntegrationName } from '~/schema';
import { oneAtATime } from './async';
import { isAuthenticationError } from './helpers/errors';
import { withoutSecrets } from './secrets';
import { signOut } from './signOut';

/** The server's no, or no answer from it (without a status). The message is plain text, to be shown as it is. */
export class IntegrationError extends Error {
  constructor(
    message: string,
    readonly status?: number,
    readonly data?: unknown,
  ) {
    super(message);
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
    async function send() {
      const response = await SyncManager.callIntegration(callData(name, payload), syncNewAssignments);
      if (response) return readResponse(response);
      // The payload may hold a password, and the message is shown and logged.
      throw new IntegrationError(`No response, integration: ${name}`);
    }
    const data = await (ofLogin.includes(name) ? send() : askCloud(send));
    return withoutSecrets(data ?? {}) as Answer;
  },
};

/** What the login itself asks for. Its refusal isn't that of a session. */
const ofLogin: IntegrationName[] = [IntegrationName.LOGIN_USER, IntegrationName.READ_GLOBAL_SETTING_MOBILE];

const noLogin = async () => undefined;
const login = perSession((): { run: () => Promise<void> } => ({ run: noLogin }));

/** Has every call to the cloud wait for a login, and run it again until it calls `done`. */
export function beforeCalls(logIn: (done: () => void) => Promise<void>): void {
  const own = login();
  own.run = oneAtATime(() =>
    logIn(() => {
      own.run = noLogin;
    }),
  );
}

/**
 * Every call to the cloud goes through here. It waits for the login, or the cloud would refuse the last one's session;
 * and such a refusal signs the user out.
 */
export async function askCloud<Answer>(call: () => Promise<Answer>): Promise<Answer> {
  await login().run();
  try {
    return await call();
  } catch (failure) {
    if (isSessionRefused(failure)) signOut();
    throw failure;
  }
}

/** Whether a call failed because the cloud doesn't accept the session, or no longer. */
export const isSessionRefused = (failure: unknown) =>
  failure instanceof IntegrationError ? failure.status === 401 : isAuthenticationError(failure);

export const callData = (name: IntegrationName, payload: unknown) =>
  new IntegrationCallDataBuilder(name).setPayload(payload).build();

/** The server's data, or an error when it said no. */
export function readResponse(response: CallIntegrationResponse | undefined): unknown {
  const { hasError, errorMessage, responseObject } = response?.integrationCallResult ?? {};
  if (hasError || !responseObject) {
    const status = isAuthenticationError(errorMessage) ? 401 : undefined;
    throw new IntegrationError(errorMessage || 'ErrorIntegrationCall', status);
  }
  const { message, data } = responseObject;
  const status = Number(responseObject.status ?? 200);
  if (status < 300) return data;
  const reason = message || (data as { message?: string } | undefined)?.message || 'ErrorResponse';
  throw new IntegrationError(reason, status, data);
}
