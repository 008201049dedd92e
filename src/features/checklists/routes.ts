/*
 * Connects the checklists to the rest of the app. It maps routes to screens, types the parameters
 * of two of them, and registers a card for the order details and two gates. The registrations run
 * when the module is first imported, so neither the card nor the gates exist before that.
 */
import {
  selectCompletionChecklistIds,
  selectUnfinishedWorkOrderTaskPermitIds,
} from '~/models/checklists/checklistData';
import type { ChecklistOwner } from '~/models/checklists/joinAnswers';
import { selectChecklists } from '~/models/checklists/listed';
import { isOn } from '~/models/settings/workOrderSettings';
import { ERoute } from '~/schema';
import { detailsCards, gates } from '../orders/rules/places';
import { ChecklistsCard } from './ChecklistsCard';
import { ChecklistFormScreen } from './Form/ChecklistFormScreen';
import { WorkCompleteChecklistScreen } from './Gates/WorkCompleteChecklistScreen';
import { WorkPermitsScreen } from './Gates/WorkPermitsScreen';
import { AssetChecklistsScreen, ChecklistsScreen } from './List/ChecklistsScreen';
import { NonStockProductFormScreen } from './ProductForm/NonStockProductFormScreen';

/**
 * Merges into the shared interface, so that the parameters of these routes are checked wherever it
 * is used.
 */
declare module '~/routing/RouteParams' {
  interface RouteParams {
    CHECKLIST_FORM: { owner: ChecklistOwner };
    /** Without a part the form describes a new one. */
    NON_STOCK_PRODUCT_FORM: { checklistId: string; productId?: string };
  }
}

/** The screens of this feature, by their routes. */
export const checklistScreens = {
  CHECKLIST: ChecklistsScreen,
  ASSET_CHECKLISTS: AssetChecklistsScreen,
  CHECKLIST_FORM: ChecklistFormScreen,
  NON_STOCK_PRODUCT_FORM: NonStockProductFormScreen,
  WORK_ORDER_PERMITS: WorkPermitsScreen,
  WORK_ORDER_COMPLETE_CHECKLIST: WorkCompleteChecklistScreen,
};

detailsCards.register({
  ChecklistsCard: {
    // The setting is read first, so the checklists aren't selected while it is off.
    isShown: state => isOn(state, 'Checklist.IsVisible') && selectChecklists(state).length > 0,
    Card: ChecklistsCard,
  },
});

gates.register({
  // A gate names the screen that has to come first, or gives undefined when no permit is left
  // unfinished.
  permitChecklists: state =>
    selectUnfinishedWorkOrderTaskPermitIds(state).length ? { name: ERoute.WORK_ORDER_PERMITS } : undefined,
  completionChecklists: state =>
    selectCompletionChecklistIds(state).length ? { name: ERoute.WORK_ORDER_COMPLETE_CHECKLIST } : undefined,
});
