import { LogManager } from '~/platform';
import { hideSecrets, toSafeText } from './secrets';

/** Writes a failure to the host's error log. The user doesn't see it. */
export function logFailure(text: string, cause: unknown) {
  const reason =
    cause instanceof Error ? cause.message : typeof cause === 'string' ? cause : toSafeText(cause);
  LogManager.error(hideSecrets(text + reason)).catch(() => undefined);
}
