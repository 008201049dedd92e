import { SmartFormCard } from '~/components/cards/SmartFormCard';
import type { RootState } from '~/core/store';
import { selectLoaded, selectSmartForms, selectUnfinishedSmartForms } from '~/models/smartForms/smartForm';
import { ERoute, SMARTFORM_TYPES } from '~/schema';
import { detailsCards, type Gate, gates } from '../orders/rules/places';
import { SmartFormScreen } from './Form/SmartFormScreen';
import { SmartFormListScreen } from './List/SmartFormListScreen';

/** The screens of this feature, by their routes. */
export const smartFormScreens = {
  SMARTFROM: SmartFormScreen,
  SMARTFROM_LIST: SmartFormListScreen,
};

detailsCards.register({
  SmartFormCard: { isShown: state => selectSmartForms(state).length > 0, Card: SmartFormCard },
});

/**
 * A single form opens directly, several open as a list. If the forms couldn't be loaded, the list tries again and holds
 * the change until then.
 */
function findGate(state: RootState, mode: SMARTFORM_TYPES): Gate | undefined {
  const forms = selectUnfinishedSmartForms(state, mode);
  const [first] = forms;
  if (forms.length === 1 && first)
    return {
      name: ERoute.SMARTFROM,
      params: { move: ERoute.SMARTFROM_LIST, mode, smartFormDataId: first.SmartFormDataId, isLocked: false },
    };
  if (first || !selectLoaded(state))
    return { name: ERoute.SMARTFROM_LIST, params: { mode, isLocked: false } };
  return undefined;
}

gates.register({
  permitForms: state => findGate(state, SMARTFORM_TYPES.WORK_PERMIT),
  completionForms: state => findGate(state, SMARTFORM_TYPES.WORK_COMPLETE),
});
