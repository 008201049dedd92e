import type { ComponentType } from 'react';
import { createPlaces } from '~/core/createPlaces';
import type { RootState } from '~/core/store';
import type { IconName } from '~/headless/Glyph';
import type { TextKey } from '~/i18n';
import type { Destination } from '~/routing/RouteParams';
import type { AppNavigation } from '~/routing/useNavigation';
import type { MobileStatuses } from '~/schema';

// The parts that features add to an order. The feature that owns a part registers it in its `routes.ts`.

/**
 * A card with details of an order:
 *
 *     detailsCards.register({
 *       CommentsCard: { isShown: state => isOn(state, 'Comment.IsVisible'), Card: CommentsCard },
 *     });
 */
export interface DetailsCard {
  /**
   * Whether the card is shown for the selected order. Otherwise it isn't mounted, and its completion check doesn't
   * count. This runs after every change of the store, so keep it fast: leave sorting and counting to the card.
   */
  isShown: (state: RootState) => boolean;
  Card: ComponentType<{
    /** Set before the work has begun. The order can then only be read. */
    isLocked: boolean;
  }>;
}

/** The cards of an open order, from top to bottom. */
export const detailsCards = createPlaces<DetailsCard>()([
  'AssignmentHeader',
  'CoWorkersCard',
  'ContactCard',
  'PartnersCard',
  'DeviceNotesCard',
  'OrderDescriptionCard',
  'AssetCard',
  'AssetListCard',
  'DeviceRemovalCard',
  'DeviceInstallationCard',
  'TasksCard',
  'TicketsCard',
  'CommentsCard',
  'ChecklistsCard',
  'ProductsCard',
  'TimeConfirmation',
  'FollowUpTasksCard',
  'LinksCard',
  'ImagesCard',
  'ToolsCard',
  'SmartFormCard',
  'DocumentsCard',
]);

/**
 * Something that the user can add to an order in progress:
 *
 *     additions.register({
 *       AddComment: {
 *         icon: 'comment',
 *         label: 'cards:comments.add',
 *         isOffered: state => isOn(state, 'Comment.IsVisible'),
 *         open: ({ whenFree, jumpOnStack, navigate }) =>
 *           whenFree(() => {
 *             jumpOnStack(ERoute.COMMENTS);
 *             navigate(ERoute.CONTENT_FORM, { kind: 'comment' });
 *           }),
 *       },
 *     });
 */
interface Addition {
  icon: IconName;
  label: TextKey;
  isOffered: (state: RootState) => boolean;
  open: (navigation: AppNavigation) => void;
}

/** The entries in the menu of the plus button. */
export const additions = createPlaces<Addition>()([
  'WorkOrderCreation',
  'WorkOrderDetails',
  'AddTask',
  'FollowUpTasks',
  'AddComment',
  'AddTimeConfirmation',
  'Products',
  'AddTicket',
]);

/**
 * A gate is a screen that the user must complete before an order gets a new status:
 *
 *     gates.register({
 *       permitChecklists: state => (hasOpenPermits(state) ? { name: ERoute.WORK_ORDER_PERMITS } : undefined),
 *     });
 *
 * The screen also gets the parameter `callback` and calls it when the user has completed it. The status change then
 * shows the next gate, or stores the status and closes all gates. Until the status is stored, the last gate stays open,
 * and its button can be pressed again: `callback` answers whether that has worked. What a gate gives to `callback` is stored
 * together with the status. If the user doesn't want to complete a gate, it simply goes back.
 */
export type Gate = Destination;

/** Answers undefined if the selected order doesn't need this gate. */
type FindGate = (state: RootState, status: MobileStatuses) => Gate | undefined;

const gateNames = [
  'permitChecklists',
  'permitForms',
  'times',
  'completionChecklists',
  'completionForms',
  'report',
] as const;
export type GateName = (typeof gateNames)[number];

/** `statusChange.ts` lists the gates of each status. */
export const gates = createPlaces<FindGate>()(gateNames);
