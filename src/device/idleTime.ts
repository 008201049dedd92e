/** How long work may wait for idle time, in milliseconds. */
const longestWait = 10;

/**
 * Runs work that waits for an idle processor after a short time in any case. The platform's lists draw their next rows
 * in idle time only. On a busy phone that may take long to come, and until then a list would end after its first ten.
 */
export function limitWaitForIdleTime() {
  const waitForIdleTime = globalThis.requestIdleCallback;
  // Without idle times, as in Safari, the lists wait for a moment only.
  if (!waitForIdleTime) return;
  globalThis.requestIdleCallback = (run, options) =>
    waitForIdleTime(run, { timeout: longestWait, ...options });
}
