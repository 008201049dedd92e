import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { logFailure } from '~/core/log';
import { selectCurrentUser } from '~/core/models/app';
import { type RootState, store } from '~/core/store';
import { ESync } from '~/core/sync';
import { useConfig } from '~/hooks/config';

const selectIsSyncing = ({ loading: { effects } }: RootState) =>
  effects.app.syncApp || effects.app.syncAppData;

/** Syncs and fills the store as soon as somebody has signed in. Answers whether a sync or a reload runs. */
export function useFirstSync(): boolean {
  const user = useSelector(selectCurrentUser);
  const { getConfig } = useConfig();

  // A reload reads the user again: that one is no reason for the next. Nor is it one that a sync has ended.
  // biome-ignore lint/correctness/useExhaustiveDependencies: only another user record
  useEffect(() => {
    if (!user.Email || selectIsSyncing(store.getState())) return;
    syncFirst(getConfig).catch(failure => logFailure('Cannot load everything: ', failure));
  }, [user]);

  return useSelector(selectIsSyncing);
}

async function syncFirst(getConfig: () => unknown) {
  const { app } = store.dispatch;
  // The sync has told the user. The device's own records are shown all the same, unless the session was refused: then
  // nobody is signed in any more, and the reload ends at once.
  await app.syncApp().catch(() => undefined);
  getConfig();
  await app.syncAppData(ESync.FULL);
}
