import { useSelector } from 'react-redux';
import { RootLoadingIndicator } from '~/components/RootLoadingIndicator';
import type { RootState } from '~/core/store';
import { MobileStatuses } from '~/schema';
import { OrderDetailsBody } from '../OrderBody/OrderDetailsBody';
import { AddMenu } from './AddMenu';
import { StatusButtons } from './StatusButtons';
import { useLeaveGuard } from './useLeaveGuard';
import { useStatusChange } from './useStatusChange';

/** An order at work: everything can be recorded on its cards, and a status ends the work or takes it further. */
export function OrderDetailsScreen() {
  const { isChanging, runChange } = useStatusChange();
  const isSyncing = useSelector(({ loading }: RootState) => loading.models.app);
  const isStoring = useSelector(({ loading }: RootState) => loading.effects.status.changeStatus);
  useLeaveGuard(() => runChange(MobileStatuses.PAUSED, true));
  return (
    <OrderDetailsBody isLocked={false}>
      {!isChanging && !isSyncing && (
        <>
          <AddMenu />
          <StatusButtons onStatusPress={runChange} />
        </>
      )}
      {isStoring && <RootLoadingIndicator />}
    </OrderDetailsBody>
  );
}
