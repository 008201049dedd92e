/*
 * Turns the state of the selected order into the footer of its preview. The status and the times
 * choose the label, the status flow gives the statuses that can be chosen, and a press passes the
 * chosen one to useStartOfWork, which waits for the load if need be. Cancelling only clears the
 * selection; the order screen reacts to that by going back.
 */
import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { ActionFooter } from '~/components/ActionFooter';
import { useValidationContext } from '~/components/checks/ValidationProvider';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectIsCurrentWorkingTime } from '~/models/orders/inWork/time';
import { setSelection } from '~/models/orders/selection';
import { selectCurrentStatus } from '~/models/orders/status';
import { selectWosaLeader } from '~/models/orders/workOrderSchedulingAssignment';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute, MobileStatuses } from '~/schema';
import { selectHasTimeConfirmations } from '../../times/models/timeConfirmations';
import { previewStatusFlow, selectStatusFlow } from '../rules/statusFlow';
import { useStartOfWork } from './useStartOfWork';

/** Starts or continues the work. Nothing begins before everything is loaded that could prevent it. */
export function OrderStatusFooter({ isLoaded }: { isLoaded: boolean }) {
  const { t } = useTranslation('commons');
  const navigation = useNavigation();
  const { resetCachedStatus } = useValidationContext();
  useEffect(resetCachedStatus, [resetCachedStatus]);
  const { isStarting, start } = useStartOfWork(isLoaded);

  const { status } = useSelector(selectCurrentStatus);
  const isLeader = useSelector((state: RootState) => selectWosaLeader(state));
  const isTimed = useSelector(
    (state: RootState) => selectIsCurrentWorkingTime(state) || selectHasTimeConfirmations(state),
  );
  // A paused order says "continue" at once, loaded or not. An open one without known times has an
  // empty label until isLoaded, and then offers to start.
  const isBegun = isTimed || status !== MobileStatuses.OPEN;
  // Until the times are loaded, the button would offer to start what was begun long ago.
  const label = isBegun ? t('continue') : isLoaded ? t('startWork') : '';
  // Where no flow is found, both are undefined, and the footer gets no submit handler.
  const { submit, actions } =
    useSelector((state: RootState) => selectStatusFlow(state, status, previewStatusFlow)) ?? {};

  const cancel = () =>
    navigation.whenFree(() => {
      // First closes the screens beside the order.
      navigation.navigate(ERoute.ORDER);
      // If a screen beside the order stays open, this one doesn't get the focus, and the order
      // remains selected.
      if (navigation.isFocused()) setSelection();
    });
  return (
    <ActionFooter
      actions={actions}
      showActions={isLeader}
      onAction={value => start(value as MobileStatuses)}
      onSubmit={submit && (() => start(submit))}
      submitLabel={label}
      loading={isStarting}
      onCancel={cancel}
    />
  );
}
