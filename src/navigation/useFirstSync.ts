import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { loadAhead } from '~/core/loadLater';
import { logFailure } from '~/core/log';
import { type RootState, store } from '~/core/store';
import { ESync } from '~/core/sync';
import { useConfig } from '~/hooks/config';

/**
 * As soon as somebody has signed in: fills the store with what the device has, and brings that up to date beside the
 * work.
 */
export function useFirstSync(): void {
  const email = useSelector(({ app }: RootState) => app.user.Email);
  const { getConfig } = useConfig();
  useEffect(() => {
    if (!email) return;
    getConfig();
    syncFirst()
      .catch(failure => logFailure('Cannot load everything: ', failure))
      .then(loadAhead);
  }, [email, getConfig]);
}

async function syncFirst() {
  const { app } = store.dispatch;
  const { isSynced } = store.getState().app;
  // Of a reload that fails the next one makes up for.
  if (isSynced) await app.syncAppData(ESync.FULL).catch(() => undefined);
  // The sync has told the user. What it has brought until then is shown all the same.
  await app.syncApp(!isSynced).catch(() => undefined);
  await app.syncAppData(ESync.FULL);
}
