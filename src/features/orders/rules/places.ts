import type { ComponentType } from 'react';
import type { RootState } from '~/core/store';
import type { IconName } from '~/headless/Glyph';
import type { TextKey } from '~/i18n';
import type { Destination } from '~/routing/RouteParams';
import type { AppNavigation } from '~/routing/useNavigation';
import type { MobileStatuses } from '~/schema';

/**
 * What features bring to an order. Each place has its name here, and the feature that owns the content registers it
 * beside its screens, in its `routes.ts`:
 *
 *     detailsCards.register({
 *       CommentsCard: { isShown: state => isOn(state, 'Comment.IsVisible'), Card: CommentsCard },
 *     });
 *
 * The order of the names is the order on the screen, whoever registers first, and a place without content leaves no
 * trace.
 */
const createPlaces =
  <Content>() =>
  <Name extends string>(names: readonly Name[]) => {
    const contents: { [Place in Name]?: Content } = {};
    return {
      register: (given: { [Place in Name]?: Content }) => void Object.assign(contents, given),
      /** What there is, of all places or of those that are named. */
      get: (wanted = names) =>
        wanted.map(name => contents[name]).filter((content): content is Content => content !== undefined),
    };
  };

/** One of the cards on which an order opens. */
export interface DetailsCard {
  /**
   * Whether the selected order has something for the card. Only then is it mounted, and only then does its completion
   * check count. This runs at every change of the store: it looks things up, and leaves sorting and counting to the card.
   */
  isShown: (state: RootState) => boolean;
  Card: ComponentType<{
    /** Before the work begins the order can only be looked at. */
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

/** Something that can be added to an order at work. */
export interface Addition {
  icon: IconName;
  label: TextKey;
  isOffered: (state: RootState) => boolean;
  open: (navigation: AppNavigation) => void;
}

/** The menu of the plus button. */
export const additions = createPlaces<Addition>()([
  'WorkOrderCreation',
  'WorkOrderDetails',
  'FollowUpTasks',
  'AddComment',
  'AddTimeConfirmation',
  'Products',
  'AddTicket',
]);

/**
 * A screen that stands between an order and a new status. It is given `callback` besides, and calls that when its work is
 * done. The status change does the rest: it shows the next gate, or stores the status and leaves the order. To turn back,
 * a gate just goes back.
 */
export type Gate = Destination;

/** Answers nothing when the selected order needs no such gate. */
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

/** Which of them a status has is settled in `statusChange.ts`. */
export const gates = createPlaces<FindGate>()(gateNames);

/**
 * Work that was only noted down so far, and is stored before a status changes. Each writer lets go of a record as soon as
 * that is stored, so that after a failure nothing is written twice.
 */
export const stagedWork = createPlaces<() => Promise<unknown>>()(['products', 'productForms']);
