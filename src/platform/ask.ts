import { ClientBridge } from './bridge';
import type { HostCalls } from './calls';

export const VERSION = 2;

type Call<Manager extends keyof HostCalls, Method extends keyof HostCalls[Manager]> = Extract<
  HostCalls[Manager][Method],
  (given: never) => unknown
>;

/** Sends one request to the host. The host's failure rejects it as it is: a `Json<HostFailure>`. */
export function ask<Manager extends keyof HostCalls, Method extends keyof HostCalls[Manager] & string>(
  manager: Manager,
  method: Method,
  ...[parameters]: Parameters<Call<Manager, Method>>
): Promise<ReturnType<Call<Manager, Method>>> {
  return new Promise((resolve, reject) => {
    ClientBridge.callMethodAsynchronous(
      ClientBridge.generateCallParams(VERSION, manager, method, parameters),
      answer => resolve(answer as ReturnType<Call<Manager, Method>>),
      reject,
    );
  });
}
