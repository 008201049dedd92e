import { useSelector } from 'react-redux';
import { ActionFooter } from '~/components/ActionFooter';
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
  const isChanging = phase === 'changing';
  return (
    <>
      <OrderDetailsBody isLocked={false}>{!isChanging && <AddMenu />}</OrderDetailsBody>
      {isChanging ? (
        // Keeps the cards where they are.
        <ActionFooter />
      ) : (
        <StatusButtons isBusy={phase === 'asking'} onStatusPress={runChange} />
      )}
      {isStoring && <RootLoadingIndicator />}
    </>
  );
}
