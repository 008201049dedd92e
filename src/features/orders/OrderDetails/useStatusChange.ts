import { useEffect, useState } from 'react';
import { useValidationContext } from '~/components/checks/ValidationProvider';
import { latestOnly } from '~/core/async';
import { hasDraft } from '~/core/drafts';
import { logFailure } from '~/core/log';
import { ask } from '~/core/questions';
import { report } from '~/core/report';
import { store } from '~/core/store';
import type { ESync } from '~/core/sync';
import { revealInvalid } from '~/device/focus/fields';
import { useIsTablet } from '~/hooks/useIsTablet';
import { getGlobalT } from '~/i18n';
import { setSelection } from '~/models/orders/selection';
import { selectCurrentStatus } from '~/models/orders/status';
import { syncWork } from '~/models/orders/syncWork';
import { returnToOrders } from '~/routing/returnToOrders';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute, MobileStatuses } from '~/schema';
import { nameOfDraft } from '../../products/models/partsDraft';
import { writeProducts } from '../../products/models/writeProducts';
import { captureTime, changeStatus, endTime, findObstacle, takeOrder } from '../models/workSteps';
import { showObstacle } from '../Order/showObstacle';
import { planStatusChange, runStatusChange } from '../rules/statusChange';
import { usePassGates } from '../usePassGates';
import { useVisits } from '../useVisits';

const { FINISHED, IN_PROGRESS, OPEN, PARTLY_FINISHED, PAUSED } = MobileStatuses;
const endsWork = (status: MobileStatuses) => status === FINISHED || status === PARTLY_FINISHED;

/**
 * Changes the status of the open order. While the cloud is asked for its consent, the user can still leave the order or
 * choose another status. After that no other change can start until this one has ended.
 */
export function useStatusChange() {
  const navigation = useNavigation();
  const { validate, disable } = useValidationContext();
  const pass = usePassGates();
  const { open, waitFor } = useVisits();
  const isTablet = useIsTablet();
  const [phase, setPhase] = useState<'asking' | 'changing'>();
  const [begin] = useState(latestOnly);
  useEffect(() => () => void begin(), [begin]);

  /** Answers whether all screens beside the order are closed. */
  function closeForms() {
    navigation.navigate(ERoute.ORDER_DETAILS);
    return navigation.isFocused();
  }

  /** The form for parts needs no question about unsaved input, since the change stores what is staged there. */
  const isInParts = () => navigation.getState().routes.at(-1)?.name === ERoute.PRODUCTS_FORM;

  /** Scrolls to the card with missing data. On a phone a permit may cover the cards and is closed first. */
  function check(status: MobileStatuses) {
    const isComplete = validate(status);
    if (!isComplete && (isTablet || closeForms())) revealInvalid();
    return isComplete;
  }

  const bookTime = () =>
    waitFor<boolean>(ERoute.TIME_CAPTURE_MODAL, answer =>
      open(ERoute.TIME_CAPTURE_MODAL, { resolve: () => answer(true), reject: () => answer(false) }),
    );

  function leave(reload: ESync) {
    disable();
    setSelection();
    returnToOrders();
    syncWork(reload);
  }

  async function runChange(status: MobileStatuses, force = false) {
    if (phase === 'changing') return;
    if (isInParts()) await change(status, force);
    else await navigation.whenFree(() => change(status, force));
  }

  /**
   * Opens the form for parts if it has got back what was staged when the phone ended the app. Nobody could book that once the order
   * is finished.
   */
  async function bringParts() {
    const { selectedId } = store.getState().workOrderSchedulingAssignment;
    if (isInParts() || !(await hasDraft(nameOfDraft(selectedId)))) return false;
    navigation.jumpOnStack(ERoute.PRODUCTS_FORM);
    report('error', 'commons:unsavedChanges.title');
    return true;
  }

  async function change(wanted: MobileStatuses, force: boolean) {
    const isWanted = begin();
    const { status: current } = selectCurrentStatus(store.getState());
    // If the open order was paused on another device, or the office has set it back to "Open", its main button is "Continue",
    // which starts the work again.
    const isStart = !force && (current === PAUSED || current === OPEN);
    const status = isStart && wanted === PAUSED ? IN_PROGRESS : wanted;
    const steps = {
      async takeOrder() {
        await takeOrder(status, isWanted);
        if (isWanted()) setPhase('changing');
      },
      isWanted,
      pass,
      check,
      confirm: askToFinish,
      captureTime: () => captureTime(bookTime),
      writeProducts,
      closeForms,
      changeStatus,
      endTime,
      leave,
    };
    try {
      setPhase('asking');
      const obstacle = isStart ? await findObstacle() : undefined;
      if (!isWanted()) return;
      if (obstacle) return showObstacle(obstacle);
      if (endsWork(status) && !force && (await bringParts())) return;
      if (!isWanted()) return;
      await runStatusChange(steps, status, () => planStatusChange(store.getState(), status, force));
    } catch (failure) {
      logFailure(`Cannot change the status to ${status}: `, failure);
    } finally {
      if (isWanted()) setPhase(undefined);
    }
  }
  return { phase, runChange };
}

/** Asks whether to finish a split order for everybody who works on it. */
function askToFinish() {
  const t = getGlobalT('commons');
  return ask(t('finishSplitAlert.title'), t('finishSplitAlert.description'), { text: t('continue') });
}
