import type { Validator } from '~/components/checks/checks';
import type { RootState } from '~/core/store';
import { selectOrder } from '~/models/orders/orders';
import { selectSettings } from '~/models/settings/workOrderSettings';
import { EMobileWorkOrderUtilitiesManagementProcessTypes, MobileStatuses } from '~/schema';
import { selectReplacedDevice } from '../models/deviceReplacement';

const { INSTALLATION, REMOVAL, REPLACEMENT } = EMobileWorkOrderUtilitiesManagementProcessTypes;

/** What is to be done with devices in the open order. */
export function selectSteps(state: RootState): (typeof INSTALLATION | typeof REMOVAL)[] {
  const { IsVisible, UtilitiesManagementProcessType: type } =
    selectSettings(state, 'UtilitiesManagement') ?? {};
  if (!IsVisible) return [];
  if (type === INSTALLATION) return [INSTALLATION];
  // Without a device in the order there is nothing to take out.
  const removal = selectOrder(state).AssetId ? [REMOVAL] : [];
  if (type === REPLACEMENT) return [...removal, INSTALLATION];
  return type === REMOVAL ? removal : [];
}

/** The work can't be finished before its devices have been taken out and put in. */
export const deviceCheck: Validator<'UtilitiesManagement'> = {
  key: 'UtilitiesManagement',
  isMandatory: settings => settings?.IsVisible === true,
  validation({ status, rootState }) {
    const steps = selectSteps(rootState);
    if (status !== MobileStatuses.FINISHED || !steps.length) return undefined;
    const missingFields = steps.filter(
      step => !selectReplacedDevice(rootState, step === REMOVAL ? 'Removal' : 'Installation'),
    );
    return { isValid: !missingFields.length, missingFields };
  },
};
