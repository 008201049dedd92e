import { useSelector } from 'react-redux';
import { RootLoadingIndicator } from '~/components/RootLoadingIndicator';
import { type RootState, store } from '~/core/store';

/**
 * Shows that a sync or a reload is running, or that single records or pictures are on their way. It only blocks the screen
 * if the user can't work meanwhile.
 */
export function BusyMark() {
  const hasError = useSelector(store.select.appError.selectHasError);
  const isSyncing = useSelector(selectIsSyncing);
  const isBarring = useSelector(selectIsBarring);
  const isMoving = useSelector(selectIsMoving);
  return (isSyncing || isMoving || isBarring) && !hasError && <RootLoadingIndicator isBarring={isBarring} />;
}

const selectIsSyncing = ({ loading: { effects } }: RootState) =>
  effects.app.syncApp || effects.app.syncAppData;

const selectIsMoving = ({ loading: { effects } }: RootState) =>
  effects.app.sendRecords || effects.app.bringPictures;

const selectIsBarring = (state: RootState) => {
  const { logoutUser, refillPools, restart } = state.loading.effects.app;
  return logoutUser || refillPools || restart || (!state.app.isSynced && selectIsSyncing(state));
};
