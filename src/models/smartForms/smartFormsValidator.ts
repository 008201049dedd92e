import type { Validator } from '~/components/checks/checks';
import { MobileStatuses } from '~/schema';
import { isFinished } from './smartForm';

/**
 * The work can't be finished before all required forms are. A form that several tasks require needs to be answered for
 * one of them only.
 */
export const smartFormsValidator: Validator<'SmartForms'> = {
  key: 'SmartForms',
  isMandatory: () => true,
  validation({ status, rootState }) {
    if (status !== MobileStatuses.FINISHED) return undefined;
    const { requiredIds, data } = rootState.smartForm;
    const finished = Object.values(data).filter(({ Status }) => isFinished(Status));
    return { isValid: requiredIds.every(id => finished.some(({ SmartFormId }) => SmartFormId === id)) };
  },
};
