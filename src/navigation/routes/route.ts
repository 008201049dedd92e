import type { ParamsOf } from '~/routing/RouteParams';
import type { ERoute } from '~/schema';
import type { HeaderButtons } from '../header/NavigationHeader';
import type { SplitModalOptions } from '../split/SplitModalFrame';
import { type ScreenText, type TitledRoute, titles } from './titles';

/** A route in the table of its stack. `titles` has its title, and `../screens` the screen that it shows. */
interface Route<Name extends ERoute = ERoute>
  extends Omit<SplitModalOptions, 'modalTitle' | 'modalSubTitle'> {
  /** The title in this stack, if it isn't that of `titles`. */
  title?: ScreenText;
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
export type Routes = { [Name in TitledRoute]?: Route<Name> };

/** The routes with their names and titles. The first one is the stack's master. */
export const listRoutes = (routes: Routes) =>
  (Object.entries(routes) as [TitledRoute, Route][]).map(([name, route]) => ({
    name,
    title: titles[name],
    ...route,
  }));

export const menuAndSync: HeaderButtons = { showDrawer: true, showSync: true };

/** On a tablet the asset picker is a dialog, on a phone it fills the screen. */
export const assetPicker: Route<'ASSET_PICKER_VIEW'> = {
  onTablet: { params: { isModal: true } },
  modalTitle: 'Asset.modalTitle',
  modalSubTitle: 'Asset.modalDescription',
  // A fixed height, so that the dialog doesn't change its size while the user searches.
  modalStyles: { width: '70%', height: '85%' },
};

/** The forms for an asset's data. On tablets they are dialogs. */
export const assetForms = {
  details: {
    modalTitle: 'Assets.details',
    modalTitleIcon: 'alert-circle',
    modalTitleIconSize: 24,
    modalStyles: { width: '70%' },
  },
  manufacturer: {
    modalTitle: 'Assets.manufacturer',
    modalTitleIcon: 'precision-manufacturing',
    modalTitleIconSize: 18,
  },
  description: {
    modalTitle: 'Assets.description.title',
    modalTitleIcon: 'sort-variant',
    modalTitleIconSize: 20,
    modalStyles: { width: '70%' },
  },
} satisfies Record<string, Route>;

/** A comment or a follow-up task. The form itself gives the dialog its title. */
export const noteForm: Route<'CONTENT_FORM'> = {
  onTablet: { params: { isModal: true } },
};

export const ticketItemEditor: Route<'TICKET_ITEM_EDIT'> = {
  params: { move: 'TICKET' },
  modalTitle: 'Ticket.items.edit',
  modalTitleIcon: 'format-list-bulleted',
  modalTitleIconSize: 18,
};

/** The screens that a ticket opens. */
export const ticketParts: Routes = {
  TICKET_ITEM_LIST: {
    params: { move: 'TICKET', isLocked: true, creationType: 'IsCreation', type: 'Item' },
  },
  TICKET_COMMENT_LIST: { params: { move: 'TICKET' } },
  TICKET_ACTION_LIST: {
    params: { move: 'TICKET', isLocked: true, creationType: 'IsCreation', type: 'Action' },
  },
  TICKET_TASK_LIST: {
    params: { move: 'TICKET', isLocked: true, creationType: 'IsCreation', type: 'Task' },
  },
  TICKET_ITEM_EDIT: ticketItemEditor,
};
