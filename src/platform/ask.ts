import { ClientBridge } from './bridge';
import type { HostCalls } from './calls';
import { fromCloud, fromDevice } from './session';

export const VERSION = 2;

type Call<Manager extends keyof HostCalls, Method extends keyof HostCalls[Manager]> = Extract<
  HostCalls[Manager][Method],
  (given: never) => unknown
>;

/** Managers whose data belong to all users. Their answers arrive even after a logout. */
const common: string[] = ['Storage', 'SecureStorage', 'LogManager'] satisfies (keyof HostCalls)[];

/**
 * Sends a call to the host. If the host fails, this rejects with a `Json<HostFailure>`. After a logout there is no
 * answer; see `session.ts`.
 */
export function ask<Manager extends keyof HostCalls, Method extends keyof HostCalls[Manager] & string>(
  manager: Manager,
  method: Method,
  ...[parameters]: Parameters<Call<Manager, Method>>
): Promise<ReturnType<Call<Manager, Method>>> {
  const answer = new Promise<ReturnType<Call<Manager, Method>>>((resolve, reject) => {
    ClientBridge.callMethodAsynchronous(
      ClientBridge.generateCallParams(VERSION, manager, method, parameters),
      answer => resolve(answer as ReturnType<Call<Manager, Method>>),
      reject,
    );
  });
  if (common.includes(manager)) return answer;
  return manager === 'SyncManager' ? fromCloud(answer) : fromDevice(answer);
}
