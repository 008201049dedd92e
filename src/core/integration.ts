import { getGlobalT } from '~/i18n';
import {
  answersIn,
  busyStatuses,
  type CallIntegrationResponse,
  IntegrationCallDataBuilder,
  isHiddenRefusal,
  perSession,
  reasonIn,
  SyncManager,
} from '~/platform';
import { formOf, IntegrationName, toList } from '~/schema';
import type { Field } from '~/schema/fields';
import { oneAtATime } from './async';
import { isAuthenticationError, ToldError } from './helpers/errors';
import { hideSecrets, withoutSecrets } from './secrets';
import { signOut } from './signOut';

/**
 * The server has refused a call, or hasn't answered it; then there is no status. With a status of success it has answered an
 * error as if that was the data.
 */
export class IntegrationError extends ToldError {
  constructor(
    message: string,
    readonly status?: number,
    readonly data?: unknown,
  ) {
    // Hosts quote in it what they couldn't send, a password among it.
    super(hideSecrets(message));
  }
}

export const Integration = {
  /**
   * Runs a named operation of the cloud and answers its data. Rejects with an `IntegrationError`, or with the host's
   * error text if the host couldn't make the call. With `syncNewAssignments` the host downloads new records
   * afterwards.
   */
  async call<Answer = unknown>(
    name: IntegrationName,
    payload: unknown,
    syncNewAssignments = false,
  ): Promise<Answer> {
    async function send() {
      const response = await SyncManager.callIntegration(callData(name, payload), syncNewAssignments);
      if (response) return readResponse(response);
      // No payload in the message: it may hold a password, and the message is shown and logged.
      throw new IntegrationError(`No response, integration: ${name}`);
    }
    const data = await (ofLogin.includes(name) ? send() : askCloud(send));
    return withoutSecrets(toList(data) ?? {}) as Answer;
  },

  /** Runs an operation that changes something, and rejects if `checkChange` finds an error in the answer. */
  async change<Answer = void>(name: IntegrationName, payload: unknown): Promise<Answer> {
    const answer = await Integration.call<Answer>(name, payload);
    checkChange(answer);
    return answer;
  },
};

/**
 * Some clouds report success for a change, but refuse it in their answer (`isHiddenRefusal`). Then this throws as after a lost answer,
 * since the change may have been made.
 */
export function checkChange(answer: unknown): void {
  for (const entry of answersIn(answer)) if (isHiddenRefusal(entry)) throw toError(entry, answer);
}

/**
 * Makes a function that brings what was read from the cloud into a form, as `formOf` does. It throws if the answer has
 * something in it, but nothing of this form: some clouds report success, and answer an error in place of the data.
 */
export function answerOf<Answer>(field: Field): (answer: unknown) => Answer | undefined {
  const toForm = formOf<Answer>(field);
  const described = Object([field].flat()[0]);
  return answer => {
    const given = [answer]
      .flat()
      .flatMap(entry => Object.entries(Object(entry)))
      .filter(([, value]) => value !== null);
    const isOther = given.length > 0 && !given.some(([name]) => Object.hasOwn(described, name));
    if (isOther || answer === false) throw toError(answer);
    return toForm(answer);
  };
}

/** The error that the cloud has answered as if it was the data. */
const toError = (error: unknown, answer = error) =>
  new IntegrationError(reasonIn(error) ?? getGlobalT()('screens:Error.description'), 200, answer);

/** The calls of the login. They don't wait for a login, and when one is refused, no session has ended. */
const ofLogin: IntegrationName[] = [IntegrationName.LOGIN_USER, IntegrationName.READ_GLOBAL_SETTING_MOBILE];

const noLogin = async () => undefined;
const login = perSession((): { run: () => Promise<void> } => ({ run: noLogin }));

/** Makes all calls to the cloud wait for a login. Each runs it again until it calls `done`. */
export function beforeCalls(logIn: (done: () => void) => Promise<void>): void {
  const own = login();
  own.run = oneAtATime(() =>
    logIn(() => {
      own.run = noLogin;
    }),
  );
}

/**
 * Wraps every call to the cloud. It waits for the login, since the session of the last one may have ended, and logs
 * the user out if the cloud refuses the session.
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

/** Whether a call failed because the cloud doesn't accept the session. */
export const isSessionRefused = (failure: unknown) =>
  failure instanceof IntegrationError ? failure.status === 401 : isAuthenticationError(failure);

/** Whether the cloud has refused what a call asked for. A time-out or an overloaded cloud is no refusal. */
export function isRefusal(failure: unknown): boolean {
  if (!(failure instanceof IntegrationError)) return isAuthenticationError(failure);
  const { status = 0 } = failure;
  return status >= 400 && status < 500 && status !== 408 && status !== 429;
}

/** Whether the cloud can have refused a call because of its records. One that is busy doesn't look at them. */
export const isAboutRecords = (failure: unknown): failure is IntegrationError =>
  failure instanceof IntegrationError &&
  failure.status !== undefined &&
  !busyStatuses.includes(failure.status);

export const callData = (name: IntegrationName, payload: unknown) =>
  new IntegrationCallDataBuilder(name).setPayload(payload).build();

/** The message of an error for which the server has given no reason. */
export const NO_REASON = 'ErrorResponse';

/** Why the cloud has refused something, as the user hears it. */
export const reasonOf = ({ message }: IntegrationError) =>
  message === NO_REASON ? getGlobalT()('screens:Error.description') : message;

/** The server's data. Throws if the server has refused the call. */
export function readResponse(response: CallIntegrationResponse | undefined): unknown {
  const { hasError, errorMessage, responseObject } = response?.integrationCallResult ?? {};
  if (hasError || !responseObject) {
    const status = isAuthenticationError(errorMessage) ? 401 : undefined;
    throw new IntegrationError(errorMessage || 'ErrorIntegrationCall', status);
  }
  const { message, data } = responseObject;
  const status = Number(responseObject.status ?? 200);
  if (status < 300) return data;
  const reason = message || (data as { message?: string } | undefined)?.message || NO_REASON;
  throw new IntegrationError(reason, status, data);
}
