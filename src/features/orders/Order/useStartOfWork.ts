import { useIsFocused } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { useValidationContext } from '~/components/checks/ValidationProvider';
import { latestOnly } from '~/core/async';
import { logFailure } from '~/core/log';
import { type RootState, store } from '~/core/store';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute, type MobileStatuses } from '~/schema';
import { changeStatus, findObstacle, startTime, takeOrder } from '../models/workSteps';
import { startWork } from '../rules/startOfWork';
import { planStatusChange } from '../rules/statusChange';
import { usePassGates } from '../usePassGates';
import { showObstacle } from './showObstacle';

/**
 * Starts the work on the selected order and opens its details. The cloud may take minutes to agree. If the user leaves
 * the order or selects another one meanwhile, the start is cancelled. A start before the order is loaded waits until then.
 */
export function useStartOfWork(isLoaded: boolean) {
  const navigation = useNavigation();
  const { enable } = useValidationContext();
  const pass = usePassGates();
  const selectedId = useSelector((state: RootState) => state.workOrderSchedulingAssignment.selectedId);
  const [isStarting, setStarting] = useState(false);
  const [begin] = useState(latestOnly);
  const [waiting, setWaiting] = useState<{ id: string; status: MobileStatuses }>();
  const isFocused = useIsFocused();
  // biome-ignore lint/correctness/useExhaustiveDependencies: another selection ends the start, too
  useEffect(
    () => () => {
      begin();
      setStarting(false);
      setWaiting(undefined);
    },
    [selectedId, begin],
  );
  useEffect(() => {
    // Who opens another screen meanwhile wants to see that.
    if (!isFocused) setWaiting(undefined);
  }, [isFocused]);
  const isWaiting = waiting?.id === selectedId;
  useEffect(() => {
    if (!isLoaded || !isWaiting) return;
    setWaiting(undefined);
    run(waiting.status);
  });

  /** Closes the screens beside the order, and opens its details on top. */
  function open() {
    navigation.navigate(ERoute.ORDER);
    enable();
    navigation.navigate(ERoute.ORDERS_DETAILS_STACK);
  }

  const start = (status: MobileStatuses) =>
    navigation.whenFree(() => (isLoaded ? run(status) : setWaiting({ id: selectedId, status })));

  async function run(status: MobileStatuses) {
    // Closes the screens beside the order.
    navigation.navigate(ERoute.ORDER);
    if (!navigation.isFocused()) return;
    const isWanted = begin();
    setStarting(true);
    const steps = {
      findObstacle,
      showObstacle,
      takeOrder: () => takeOrder(status, isWanted),
      isWanted,
      pass,
      changeStatus,
      startTime,
      open,
    };
    try {
      await startWork(steps, status, () => planStatusChange(store.getState(), status));
    } catch (failure) {
      logFailure(`Cannot start with ${status}: `, failure);
    } finally {
      if (isWanted()) setStarting(false);
    }
  }
  return { isStarting: isStarting || isWaiting, start };
}
