import { useSelector } from 'react-redux';
import { ActionFooter } from '~/components/ActionFooter';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectCurrentStatus } from '~/models/orders/status';
import { selectWosaLeader } from '~/models/orders/workOrderSchedulingAssignment';
import { useNavigation } from '~/routing/useNavigation';
import type { MobileStatuses } from '~/schema';
import { detailsStatusFlow, selectStatusFlow, statusSubmitLabels } from '../rules/statusFlow';

interface StatusButtonsProps {
  /** Set while the cloud is asked about a new status. The order can still be paused or left. */
  isBusy: boolean;
  /** With `force` the order is left at once. */
  onStatusPress: (status: MobileStatuses, force: boolean) => void;
}

/** The buttons for the next statuses. Co-workers can only leave the order. */
export function StatusButtons({ isBusy, onStatusPress }: StatusButtonsProps) {
  const { t } = useTranslation();
  const { goBack } = useNavigation();
  const { status } = useSelector(selectCurrentStatus);
  const isLeader = useSelector((state: RootState) => selectWosaLeader(state));
  const flow = useSelector((state: RootState) => selectStatusFlow(state, status, detailsStatusFlow));
  if (!isLeader)
    return <ActionFooter submitLabel={t('commons:pause')} onSubmit={() => onStatusPress(status, true)} />;

  const { submit, actions = [], cancel } = flow ?? {};
  const hasMain = submit || actions.length > 0;
  // Some devices have no back button.
  if (!hasMain && !cancel) return <ActionFooter cancelLabel={t('commons:back')} onCancel={goBack} />;
  return (
    <ActionFooter
      actions={actions}
      onAction={value => onStatusPress(value as MobileStatuses, false)}
      submitLabel={t(statusSubmitLabels[status] ?? 'commons:continue')}
      onSubmit={hasMain ? () => submit && onStatusPress(submit, false) : undefined}
      loading={isBusy}
      cancelLabel={t('commons:pause')}
      onCancel={cancel && (() => onStatusPress(cancel, true))}
    />
  );
}
