import { useEffect, useState } from 'react';
import { useValidationContext } from '~/components/checks/ValidationProvider';
import { logFailure } from '~/core/log';
import { store } from '~/core/store';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute, type MobileStatuses } from '~/schema';
import { changeStatus, findObstacle, startTime } from '../models/workSteps';
import { startWork } from '../rules/startOfWork';
import { planStatusChange } from '../rules/statusChange';
import { usePassGates } from '../usePassGates';
import { showObstacle } from './showObstacle';

/** Starts the work on the selected order, and opens that. */
export function useStartOfWork() {
  const navigation = useNavigation();
  const { enable } = useValidationContext();
  const pass = usePassGates();
  const [isStarting, setStarting] = useState(false);
  // A start can't be called off, and would bring whoever went back into the order again.
  useEffect(
    () => (isStarting ? navigation.addListener('beforeRemove', event => event.preventDefault()) : undefined),
    [navigation, isStarting],
  );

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
