/*
 * Connects the card of one assignment to the store. Selectors supply its content and tell whether
 * it can be given away, and OrderCardView gets the result as props and menu options. Rejecting
 * opens a dialog that is held in local state, while passing on navigates to a modal route with the
 * assignment's id.
 */
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { canPerformAction } from '~/core/permissions';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { useNavigation } from '~/routing/useNavigation';
import { EPERMISSION_LEVEL, ERoute } from '~/schema';
import { OrderCardView, type OrderCardViewProps } from './OrderCardView';
import { RejectDialog } from './RejectDialog';
import { selectCanGiveAway, selectCardContent } from './selectors';

interface OrderCardProps extends Pick<OrderCardViewProps, 'onPress' | 'style' | 'index'> {
  assignmentId: string;
  disableActions?: boolean;
  /** Leaves out place, dates, customer and actions. */
  disableAdditionalInformation?: boolean;
}

/** The card of an assignment. Who leads one that hasn't begun can reject it or pass it on. */
export function OrderCard({
  assignmentId,
  disableActions = false,
  disableAdditionalInformation = false,
  ...card
}: OrderCardProps) {
  const { t } = useTranslation('commons');
  const { navigate } = useNavigation();
  const [isRejecting, setRejecting] = useState(false);
  const content = useSelector((state: RootState) =>
    selectCardContent(state, assignmentId, disableAdditionalInformation),
  );
  const isFree = useSelector((state: RootState) => selectCanGiveAway(state, assignmentId));
  const hasActions = isFree && !disableActions && !disableAdditionalInformation;
  // The check takes no state, but inside a selector it is asked again when the store changes, so
  // rights that a sync brings show up without new props.
  const canReject = useSelector(
    () => hasActions && canPerformAction('REJECT_WORKORDER', EPERMISSION_LEVEL.WRITE),
  );
  const canReassign = useSelector(
    () => hasActions && canPerformAction('REASSIGN_WORKORDER', EPERMISSION_LEVEL.WRITE),
  );

  const reject = {
    icon: 'cancel',
    iconSet: 'Material',
    label: t('reject'),
    onPress: () => setRejecting(true),
  } as const;
  const reassign = {
    icon: 'mobile-screen-share',
    iconSet: 'Material',
    label: t('reassign'),
    onPress: () => navigate(ERoute.REASSIGN_MODAL, { wosaId: assignmentId }),
  } as const;
  // The dialog hangs on hasActions and not on canReject. A sync that withdraws the right removes
  // the menu option but leaves an open dialog, and the reason typed in it, in place.
  return (
    <>
      <OrderCardView
        {...card}
        {...content}
        wosaId={assignmentId}
        actionOptions={[...(canReject ? [reject] : []), ...(canReassign ? [reassign] : [])]}
      />
      {isRejecting && hasActions && (
        <RejectDialog assignmentId={assignmentId} onClose={() => setRejecting(false)} />
      )}
    </>
  );
}
