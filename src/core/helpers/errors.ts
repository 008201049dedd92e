import { getGlobalT } from '~/i18n';
import type { HostFailure } from '~/platform';
import { hideSecrets } from '../secrets';

/** An error whose message is written for the user. Those of other errors are in English. */
export class ToldError extends Error {}

/** The text for an error code of the host. */
export function getErrorCodeDescription(code: number): string {
  return getGlobalT()(`errors:commons.${groupOf(code)}`, { code });
}

function groupOf(code: number) {
  if (cloudCodes.has(code)) return 'cloudCommunicationError';
  if (bundleCodes.has(code)) return 'bundleError';
  if (code === STORAGE_FULL) return 'storageFull';
  return code === 351 ? 'logoutError' : 'unknownError';
}

const STORAGE_FULL = 28;
const cloudCodes = new Set([
  353, 450, 451, 452, 454, 455, 456, 457, 462, 466, 467, 468, 469, 471, 472, 474, 476, 477, 479, 503,
]);
const bundleCodes = new Set([250, 253, 255, 256, 257, 258, 259, 260, 261, 262, 264, 502]);

/** The text for a failed call of the host. */
export function getErrorDescriptionByJson(failure: unknown): string {
  const { ErrorCode, ErrorMessage } = readFailure(failure) ?? { ErrorCode: -2 };
  // Some hosts send the code as a text.
  if (Number(ErrorCode)) return getErrorCodeDescription(Number(ErrorCode));
  return hideSecrets(ErrorMessage ?? '') || getErrorCodeDescription(-1);
}

/**
 * Whether the cloud has refused the session. Hosts report this with the error code, as a number or a text, or only in
 * the message. A 401 elsewhere in the message, as in an id or a time, doesn't count.
 */
export function isAuthenticationError(failure: unknown): boolean {
  if (failure instanceof Error) return false;
  const { ErrorCode, ErrorMessage } = readFailure(failure) ?? { ErrorMessage: failure };
  return Number(ErrorCode) === 401 || refusal.test(String(ErrorMessage));
}

const refusal = /\b(HTTP(\/[\d.]+)?|status( code)?):? 401\b|\bUnauthorized\b/;

/** Whether something couldn't be stored because the device has no room for it. */
export const isStorageFull = (failure: unknown): boolean =>
  failure instanceof Error
    ? Boolean(failure.cause) && isStorageFull(failure.cause)
    : Number(readFailure(failure)?.ErrorCode) === STORAGE_FULL;

/** The host's failures are JSON texts. Undefined for everything else that was thrown. */
function readFailure(failure: unknown): HostFailure | undefined {
  try {
    return JSON.parse(String(failure)) ?? {};
  } catch {
    return undefined;
  }
}
