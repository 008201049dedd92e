import { Alert } from '~/components/overlays/Alert';
import { generateKey } from '~/core/labels';
import { store } from '~/core/store';
import { getGlobalT } from '~/i18n';
import { setSelection } from '~/models/orders/selection';
import type { Obstacle } from '../rules/startOfWork';

/** Tells the user why the work can't start. */
export function showObstacle(obstacle: Obstacle) {
  if (obstacle === 'otherOrder') return showActiveOrder();
  // The app is already asking whether to book that time.
  if (obstacle === 'unbooked') return;
  const alerts = {
    offline: {
      icon: 'wifi-off',
      title: 'commons:noInternetSplitAlert.title',
      subtitle: 'commons:noInternetSplitAlert.subtitle',
    },
    taken: {
      icon: 'briefcase',
      title: 'commons:activeSplitWosaAlert.title',
      subtitle: 'commons:activeSplitWosaAlert.subtitle',
    },
  } as const;
  Alert.show(alerts[obstacle]);
}

/** Tells the user for which order the timer is running, and offers to open that order. */
function showActiveOrder() {
  const { externalId, orderId, wosaId } = store.getState().time;
  const t = getGlobalT('commons');
  Alert.show({
    icon: 'briefcase',
    title: 'commons:activeOrderAlert.title',
    subtitle: {
      translation: 'commons:activeOrderAlert.subtitle',
      params: { id: generateKey(externalId || orderId) },
    },
    showCancel: false,
    actions: [
      { label: t('back'), background: 'grey500', color: 'white' },
      {
        label: t('activeOrder'),
        background: 'green500',
        color: 'white',
        onPress: () => setSelection(wosaId),
      },
    ],
  });
}
