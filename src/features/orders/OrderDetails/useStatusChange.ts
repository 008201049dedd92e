import { useState } from 'react';
import { useValidationContext } from '~/components/checks/ValidationProvider';
import { logFailure } from '~/core/log';
import { store } from '~/core/store';
import type { ESync } from '~/core/sync';
import { revealInvalid } from '~/device/focus';
import { getGlobalT } from '~/i18n';
import { Alert } from '~/kit';
import { setSelection } from '~/models/orders/selection';
import { returnToOrders } from '~/routing/returnToOrders';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute, type MobileStatuses } from '~/schema';
import { captureTime, changeStatus, startTime, syncWork, writeStaged } from '../models/workSteps';
import { planStatusChange, runStatusChange } from '../rules/statusChange';
import { usePassGates } from '../usePassGates';

/** Takes the open order to another status. Meanwhile no other change can begin. */
export function useStatusChange() {
  const navigation = useNavigation();
  const { validate, disable } = useValidationContext();
  const pass = usePassGates();
  const [isChanging, setChanging] = useState(false);

  /** What is missing shows on its card, which may be far away. */
  function check(status: MobileStatuses) {
    const isComplete = validate(status);
    if (!isComplete) revealInvalid();
    return isComplete;
  }

  async function leave(reload: ESync) {
    await syncWork(reload);
    disable();
    setSelection();
    returnToOrders();
  }

  async function runChange(status: MobileStatuses, force = false) {
    // What is open beside the order closes first. A form with unsaved input stays, and asks about that.
    navigation.navigate(ERoute.ORDER_DETAILS);
    if (isChanging || !navigation.isFocused()) return;

    setChanging(true);
    const steps = {
      pass,
      check,
      confirm: showWarning,
      captureTime,
      writeStaged,
      changeStatus,
      startTime,
      leave,
    };
    try {
      await runStatusChange(steps, planStatusChange(store.getState(), status, force));
    } catch (failure) {
      logFailure(`Cannot change the status to ${status}: `, failure);
    } finally {
      setChanging(false);
    }
  }
  return { isChanging, runChange };
}

/** Asks whether a split order may end for everybody who works on it. */
const showWarning = () =>
  new Promise<boolean>(resolve => {
    const t = getGlobalT('commons');
    Alert.show(
      t('finishSplitAlert.title'),
      t('finishSplitAlert.description'),
      [
        { text: t('cancel'), type: 'text', color: 'grey700', onPress: () => resolve(false) },
        { text: t('continue'), type: 'contained', onPress: () => resolve(true) },
      ],
      false,
    );
  });
