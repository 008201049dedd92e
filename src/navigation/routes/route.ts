import type { Translate } from '~/i18n';
import type { ParamsOf } from '~/routing/RouteParams';
import type { ERoute } from '~/schema';
import type { HeaderButtons } from '../header/NavigationHeader';
import type { ScreenName } from '../screens';
import type { SplitModalOptions } from '../split/SplitModalFrame';

/** The key of one of the screens' texts. */
type ScreenText = Parameters<Translate<'screens'>>[0];

/** A route in the table of its stack. `../screens` says which screen it shows. */
export interface Route<Name extends ERoute = ERoute>
  extends Omit<SplitModalOptions, 'modalTitle' | 'modalSubTitle'> {
  title: ScreenText;
  /** By default the master has menu and sync, the others have a back button. */
  header?: HeaderButtons;
  /** Default parameters. Whoever opens the route can pass others. */
  params?: Partial<ParamsOf<Name>>;
  /** Values that are different on tablets. */
  onTablet?: Pick<Route<Name>, 'header' | 'params'>;
  modalTitle?: ScreenText;
  modalSubTitle?: ScreenText;
}

/** The routes of one stack. */
export type Routes = { [Name in ScreenName]?: Route<Name> };

export const menuAndSync: HeaderButtons = { showDrawer: true, showSync: true };

/** On a tablet the asset picker is a dialog, on a phone it fills the screen. */
export const assetPicker: Route<'ASSET_PICKER_VIEW'> = {
  title: 'Asset.navHeader',
  onTablet: { params: { isModal: true } },
  modalTitle: 'Asset.modalTitle',
  modalSubTitle: 'Asset.modalDescription',
  // A fixed height, so that the dialog doesn't change its size while the user searches.
  modalStyles: { width: '70%', height: '85%' },
};

/** A comment or a follow-up task. The form itself gives the dialog its title. */
export const noteForm: Route<'CONTENT_FORM'> = {
  title: 'FollowForm.navHeader',
  onTablet: { params: { isModal: true } },
};

export const ticketItemEditor: Route<'TICKET_ITEM_EDIT'> = {
  title: 'Ticket.items.navHeader',
  params: { move: 'TICKET' },
  modalTitle: 'Ticket.items.edit',
  modalTitleIcon: 'format-list-bulleted',
  modalTitleIconSize: 18,
};

/** The screens that a ticket opens. */
export const ticketParts: Routes = {
  TICKET_ITEM_LIST: {
    title: 'Ticket.items.navHeader',
    params: { move: 'TICKET', isLocked: true, creationType: 'IsCreation', type: 'Item' },
  },
  TICKET_COMMENT_LIST: { title: 'Ticket.comment.navHeader', params: { move: 'TICKET' } },
  TICKET_ACTION_LIST: {
    title: 'Ticket.actions.navHeader',
    params: { move: 'TICKET', isLocked: true, creationType: 'IsCreation', type: 'Action' },
  },
  TICKET_TASK_LIST: {
    title: 'Ticket.tasks.navHeader',
    params: { move: 'TICKET', isLocked: true, creationType: 'IsCreation', type: 'Task' },
  },
  TICKET_ITEM_EDIT: ticketItemEditor,
};
