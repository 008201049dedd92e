import { useSelector } from 'react-redux';
import { RootLoadingIndicator } from '~/components/RootLoadingIndicator';
import { type RootState, store } from '~/core/store';

/** Tells that a sync or a reload runs. Only where nobody can work meanwhile does it keep the user from the screen. */
export function BusyMark() {
  const hasError = useSelector(store.select.appError.selectHasError);
  const isSyncing = useSelector(selectIsSyncing);
  const isBarring = useSelector(selectIsBarring);
  return (isSyncing || isBarring) && !hasError && <RootLoadingIndicator isBarring={isBarring} />;
}

const selectIsSyncing = ({ loading: { effects } }: RootState) =>
  effects.app.syncApp || effects.app.syncAppData;

const selectIsBarring = (state: RootState) => {
  const { logoutUser, refillPools, restart } = state.loading.effects.app;
  return logoutUser || refillPools || restart || (!state.app.isSynced && selectIsSyncing(state));
};
