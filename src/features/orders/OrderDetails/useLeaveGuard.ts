import { useEffect } from 'react';
import { choose } from '~/core/questions';
import { store } from '~/core/store';
import { getGlobalT } from '~/i18n';
import { selectCurrentStatus } from '~/models/orders/status';
import { selectWosaLeader } from '~/models/orders/workOrderSchedulingAssignment';
import { useNavigation } from '~/routing/useNavigation';
import { MobileStatuses } from '~/schema';

/** Asks the technician to pause an order in progress before leaving it. */
export function useLeaveGuard(pause: () => void) {
  const navigation = useNavigation();
  useEffect(() =>
    navigation.addListener('beforeRemove', async event => {
      const state = store.getState();
      if (event.data.action.type === 'RESET') return;
      if (state.loading.effects.status.storeStatus) return event.preventDefault();
      const { status } = selectCurrentStatus(state);
      if (status !== MobileStatuses.IN_PROGRESS || !selectWosaLeader(state)) return;

      event.preventDefault();
      const t = getGlobalT('screens:OrderDetails.alert');
      const buttons = {
        pause: { text: t('discard'), type: 'text', color: 'red500' },
        stay: { text: t('cancel'), type: 'contained' },
      } as const;
      if ((await choose(t('title'), t('description'), buttons, true)) === 'pause') pause();
    }),
  );
}
