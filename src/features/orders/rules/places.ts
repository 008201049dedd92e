import type { ComponentType } from 'react';
import type { RootState } from '~/core/store';
import type { IconName } from '~/headless/Glyph';
import type { TextKey } from '~/i18n';
import type { Destination } from '~/routing/RouteParams';
import type { AppNavigation } from '~/routing/useNavigation';
import type { ERoute, MobileStatuses } from '~/schema';

/**
 * What features bring to an order. Each place has its name here, and the feature that owns the content registers it
 * beside its screens, in its `routes.ts`; an example stands with each kind. The order of the names is the order on the
 * screen, whoever registers first, and a place without content leaves no trace.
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

/**
 * One of the cards on which an order opens:
 *
 *     detailsCards.register({
 *       CommentsCard: { isShown: state => isOn(state, 'Comment.IsVisible'), Card: CommentsCard },
 *     });
 */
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

/**
 * Something that can be added to an order at work:
 *
 *     additions.register({
 *       AddComment: {
 *         icon: 'comment',
 *         label: 'cards:comments.add',
 *         isOffered: state => isOn(state, 'Comment.IsVisible'),
 *         open: ({ jumpOnStack }) => jumpOnStack(ERoute.COMMENTS, { initialCreate: true }),
 *       },
 *     });
 */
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
 * A screen that stands between an order and a new status:
 *
 *     gates.register({
 *       permitChecklists: state => (hasOpenPermits(state) ? { name: ERoute.WORK_ORDER_PERMITS } : undefined),
 *     });
 *
 * It is given `callback` besides, and calls that when its work is done. The status change does the rest: it shows the next
 * gate, or stores the status and closes them all. Until that has worked, the last gate stays open, and its button can be
 * pressed again. To turn back, a gate just goes back.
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
 * The form in which the running time is booked before a status changes:
 *
 *     timeCapture.register({ form: ERoute.TIME_CAPTURE_MODAL });
 *
 * It answers once, before it closes. When the time is stored: `resolve` with the moment until which it is booked; from
 * there the time goes on if the user turns back later. To turn back here: `reject`, or just closing. The timer itself is
 * the status change's to stop. Without such a form it is stopped, and nothing is booked.
 */
export const timeCapture = createPlaces<typeof ERoute.TIME_CAPTURE_MODAL>()(['form']);

/**
 * Work that a form only notes down, and that is stored before a status changes:
 *
 *     stagedWork.register({ products: { forms: [ERoute.PRODUCTS_FORM], write: addStagedProducts } });
 */
export interface StagedWork {
  /** The forms that note it. They stay open until it is stored, and then close unasked. */
  forms: ERoute[];
  /** Lets go of each record as soon as that is stored, so that after a failure nothing is written twice. */
  write: () => Promise<unknown>;
}

/** One kind is written after the other. */
export const stagedWork = createPlaces<StagedWork>()(['products', 'productForms']);
