import { useSelector } from 'react-redux';
import { RootLoadingIndicator } from '~/components/RootLoadingIndicator';
import type { RootState } from '~/core/store';
import { MobileStatuses } from '~/schema';
import { OrderDetailsBody } from '../OrderBody/OrderDetailsBody';
import { AddMenu } from './AddMenu';
import { StatusButtons } from './StatusButtons';
import { useLeaveGuard } from './useLeaveGuard';
import { useStatusChange } from './useStatusChange';

/** An order whose work has begun. Its cards record everything, and the footer changes its status. */
export function OrderDetailsScreen() {
  const { phase, runChange } = useStatusChange();
  const isStoring = useSelector(({ loading }: RootState) => loading.effects.status.storeStatus);
  useLeaveGuard(() => runChange(MobileStatuses.PAUSED, true));
  return (
    <OrderDetailsBody isLocked={false}>
      {phase !== 'changing' && (
        <>
          <AddMenu />
          <StatusButtons isBusy={phase === 'asking'} onStatusPress={runChange} />
        </>
      )}
      {isStoring && <RootLoadingIndicator />}
    </OrderDetailsBody>
  );
}
