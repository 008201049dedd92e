import { store } from '~/core/store';
import type { ESync } from '~/core/sync';

/**
 * Sends the work and reads what has come back. Nobody waits for it: the user goes on with what the device has, also when
 * the cloud can't be reached.
 */
export async function syncWork(reload: ESync): Promise<void> {
  const { app, appError } = store.dispatch;
  // The sync has told the user; of a reload that failed only the mark tells.
  await app.syncApp().catch(() => undefined);
  await app.syncAppData(reload).catch(() => appError.setSyncError(true));
}
