import { useEffect, useRef } from 'react';
import { useSelector } from 'react-redux';
import { logFailure } from '~/core/log';
import { type RootState, store } from '~/core/store';
import { ESync } from '~/core/sync';
import { fetchFonts } from '~/device/look';
import { useConfig } from '~/hooks/config';

/**
 * Runs after each login. It fills the store with the records on the device, and then syncs in the background. If the
 * connection breaks before all records are here, the next connection goes on.
 */
export function useFirstSync(): void {
  const email = useSelector(({ app }: RootState) => app.user.Email);
  const hasInternet = useSelector(({ app }: RootState) => app.hasInternet);
  const { getConfig } = useConfig();
  const begun = useRef('');
  useEffect(() => {
    const isNext = begun.current === email;
    begun.current = email ?? '';
    if (!email || (isNext && (!hasInternet || store.getState().app.isSynced))) return;
    getConfig();
    syncFirst()
      .catch(failure => logFailure('Cannot load everything: ', failure))
      .then(fetchFonts);
  }, [email, hasInternet, getConfig]);
}

async function syncFirst() {
  const { app } = store.dispatch;
  const { isSynced } = store.getState().app;
  // If this reload fails, the next one repeats it.
  if (isSynced) await app.syncAppData(ESync.FULL).catch(() => undefined);
  // The sync has told the user about its failure. Everything that it has downloaded is still shown.
  await app.syncApp(!isSynced).catch(() => undefined);
  await app.syncAppData(ESync.FULL);
}
