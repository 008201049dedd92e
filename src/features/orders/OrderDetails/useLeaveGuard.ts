import { useEffect } from 'react';
import { store } from '~/core/store';
import { getGlobalT } from '~/i18n';
import { Alert } from '~/kit';
import { selectCurrentStatus } from '~/models/orders/status';
import { selectWosaLeader } from '~/models/orders/workOrderSchedulingAssignment';
import { useNavigation } from '~/routing/useNavigation';
import { MobileStatuses } from '~/schema';

/** Asks the technician to pause an order in progress before leaving it. */
export function useLeaveGuard(pause: () => void) {
  const navigation = useNavigation();
  useEffect(() =>
    navigation.addListener('beforeRemove', event => {
      const state = store.getState();
      if (event.data.action.type === 'RESET') return;
      if (state.loading.effects.status.storeStatus) return event.preventDefault();
      const { status } = selectCurrentStatus(state);
      if (status !== MobileStatuses.IN_PROGRESS || !selectWosaLeader(state)) return;

      event.preventDefault();
      const t = getGlobalT('screens:OrderDetails.alert');
      Alert.show(t('title'), t('description'), [
        { text: t('discard'), type: 'text', color: 'red500', onPress: pause },
        { text: t('cancel'), type: 'contained' },
      ]);
    }),
  );
}
