/*
 * Connects the tools to the rest of the app: the types of route parameters, the screens by route,
 * and the card among the details of an order. The card is registered when this module is imported,
 * so without an import it doesn't appear.
 */
import { selectCurrentWosa } from '~/models/orders/workOrderSchedulingAssignment';
import { detailsCards } from '../orders/rules/places';
import { selectTotalTools, type ToolEntry } from './models/tools';
import { ToolAttachmentListScreen } from './ToolAttachments/ToolAttachmentListScreen';
import { ToolDetailsScreen } from './ToolDetails/ToolDetailsScreen';
import { ToolListScreen } from './ToolList/ToolListScreen';
import { ToolsCard } from './ToolsCard';

/**
 * Merges into the interface of the routing module. The details take an id, while the attachments
 * take the tool entry itself.
 */
declare module '~/routing/RouteParams' {
  interface RouteParams {
    TOOL_DETAILS: { id: string };
    TOOL_ATTACHMENT_LIST: { toolData: Partial<ToolEntry> };
  }
}

/** The screens of this feature, by their routes. */
export const toolScreens = {
  TOOL_LIST: ToolListScreen,
  TOOL_DETAILS: ToolDetailsScreen,
  TOOL_ATTACHMENT_LIST: ToolAttachmentListScreen,
};

detailsCards.register({
  ToolsCard: {
    // The card is already shown while the planned tools are being loaded.
    isShown: state =>
      selectTotalTools(state) > 0 ||
      (state.loading.effects.tools.getTools && Boolean(selectCurrentWosa(state).ToolIds?.length)),
    Card: ToolsCard,
  },
});
