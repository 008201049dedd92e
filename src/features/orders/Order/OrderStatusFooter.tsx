import { useIsFocused } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { ActionFooter } from '~/components/ActionFooter';
import { useValidationContext } from '~/components/checks/ValidationProvider';
import { useNavigation } from '~/components/navigation/useNavigation';
import { RootLoadingIndicator } from '~/components/RootLoadingIndicator';
import { logFailure } from '~/core/log';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { setSelection } from '~/models/selection';
import { selectStatus } from '~/models/status';
import { selectIsCurrentWorkingTime } from '~/models/time';
import { selectWosaLeader } from '~/models/workOrderSchedulingAssignment';
import { ERoute, MobileStatuses } from '~/schema';
import { changeStatus, findObstacle, startTime } from '../models/workSteps';
import { startWork } from '../rules/startOfWork';
import { planStatusChange } from '../rules/statusChange';
import { previewStatusFlow, selectStatusFlow } from '../rules/statusFlow';
import { usePassGates } from '../usePassGates';
import { showObstacle } from './showObstacle';

/** Begins or continues the work. Until everything is loaded that speaks against it, it has to wait. */
export function OrderStatusFooter({ isLoaded }: { isLoaded: boolean }) {
  const { t } = useTranslation('commons');
  const { resetCachedStatus } = useValidationContext();
  useEffect(resetCachedStatus, [resetCachedStatus]);
  const { isStarting, start } = useStart();
  // Nobody opens another order meanwhile, unless a gate lies over this one.
  const isFocused = useIsFocused();

  const { status } = useSelector((state: RootState) =>
    selectStatus(state, state.workOrderSchedulingAssignment.selectedId),
  );
  const isLeader = useSelector((state: RootState) => selectWosaLeader(state));
  const isBegun = useSelector(selectIsCurrentWorkingTime) || status !== MobileStatuses.OPEN;
  const isSyncing = useSelector(({ loading }: RootState) => loading.models.app);
  const { submit, actions } =
    useSelector((state: RootState) => selectStatusFlow(state, status, previewStatusFlow)) ?? {};
  return (
    <>
      <ActionFooter
        actions={actions}
        showActions={isLeader}
        onAction={value => start(value as MobileStatuses)}
        onSubmit={submit && (() => start(submit))}
        submitLabel={t(isBegun ? 'continue' : 'startWork')}
        loading={!isLoaded || isStarting || isSyncing}
        onCancel={() => setSelection()}
      />
      {isStarting && isFocused && <RootLoadingIndicator />}
    </>
  );
}

function useStart() {
  const navigation = useNavigation();
  const { enable } = useValidationContext();
  const pass = usePassGates();
  const [isStarting, setStarting] = useState(false);

  /** Closes what is open beside the order, which lies below its details from then on. */
  function open() {
    navigation.navigate(ERoute.ORDER);
    enable();
    navigation.navigate(ERoute.ORDERS_DETAILS_STACK);
  }

  async function start(status: MobileStatuses) {
    setStarting(true);
    const steps = { findObstacle, showObstacle, pass, changeStatus, startTime, open };
    try {
      await startWork(steps, planStatusChange(store.getState(), status));
    } catch (failure) {
      logFailure(`Cannot start with ${status}: `, failure);
    } finally {
      setStarting(false);
    }
  }
  return { isStarting, start };
}
