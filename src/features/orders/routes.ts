/*
 * Connects the screens, cards and menu entries of the orders with the rest of the app.
 * `orderScreens` maps route names to components, while the cards, the additions and the correction
 * of refused orders are registered as a side effect of importing this module. Each card and each
 * addition brings a function of the state that decides whether it appears, so the places that show
 * them need no knowledge of orders.
 */
import { canPerformAction } from '~/core/permissions';
import { store } from '~/core/store';
import type { LocalWorkOrder } from '~/models/orders/creation/newOrder';
import { registerCorrection } from '~/models/orders/creation/refusedOrders';
import { selectOrder } from '~/models/orders/orders';
import { selectCurrentTasks } from '~/models/orders/tasks';
import { selectCurrentWosa } from '~/models/orders/workOrderSchedulingAssignment';
import { isOn, selectCanCreateOrder } from '~/models/settings/workOrderSettings';
import { EPERMISSION_LEVEL, EPERMISSIONS_MOBILE, ERoute, type RecordOf } from '~/schema';
import { correctRefused } from './Creation/correctRefused';
import { WorkOrderCreationScreen } from './Creation/WorkOrderCreationScreen';
import { OrderEditModal } from './Edit/OrderEditModal';
import { TaskAddModal } from './Edit/TaskAddModal';
import { ExtensionFieldsScreen } from './ExtensionFieldsScreen';
import { OrderScreen } from './Order/OrderScreen';
import { AssetCard } from './OrderBody/AssetCard';
import { AssignmentHeader } from './OrderBody/AssignmentHeader';
import { CoWorkersCard } from './OrderBody/CoWorkersCard';
import { OrderDescriptionCard } from './OrderBody/OrderDescriptionCard';
import { TasksCard } from './OrderBody/TasksCard';
import { OrderDescriptionScreen } from './OrderDescription/OrderDescriptionScreen';
import { OrderDetailsScreen } from './OrderDetails/OrderDetailsScreen';
import { OrderListScreen } from './OrderList/OrderListScreen';
import { ReassignModal } from './Reassign/ReassignModal';
import { additions, detailsCards } from './rules/places';
import { TaskScreen } from './Task/TaskScreen';

/**
 * Interfaces of the same name merge, so this adds the parameters of two routes to those declared
 * elsewhere. It exists only for the type checker.
 */
declare module '~/routing/RouteParams' {
  interface RouteParams {
    WORK_ORDER_CREATION: {
      /** The new order follows the open one. */
      isFollowUp?: boolean;
      /** The order that the form corrects. Its pictures are staged. */
      refused?: LocalWorkOrder;
    };
    /** `extensionFields` holds the values that the order's card shows. */
    EXTENSION_FIELDS: { order: RecordOf<'WorkOrder'>; extensionFields: { [field: string]: unknown[] } };
  }
}

/** The screens of this feature, by route. */
export const orderScreens = {
  ORDERS: OrderListScreen,
  POOL_STACK: OrderListScreen,
  ORDER: OrderScreen,
  ORDER_DETAILS: OrderDetailsScreen,
  ORDER_DESCRIPTION: OrderDescriptionScreen,
  TASK: TaskScreen,
  REASSIGN_MODAL: ReassignModal,
  ORDER_EDIT_MODAL: OrderEditModal,
  TASK_ADD_MODAL: TaskAddModal,
  EXTENSION_FIELDS: ExtensionFieldsScreen,
  WORK_ORDER_CREATION: WorkOrderCreationScreen,
};

detailsCards.register({
  AssignmentHeader: {
    isShown: state => Boolean(state.workOrderSchedulingAssignment.selectedId),
    Card: AssignmentHeader,
  },
  CoWorkersCard: {
    // Hidden both if the assignment has no list of co-workers and if the list is empty.
    isShown: state => Boolean(selectCurrentWosa(state).AdditionalUserIds?.length),
    Card: CoWorkersCard,
  },
  OrderDescriptionCard: {
    isShown: state => Boolean(selectOrder(state).Description),
    Card: OrderDescriptionCard,
  },
  AssetCard: {
    // Both settings have to be on, and the order needs an asset or a location. One of the two is
    // enough.
    isShown: state =>
      isOn(state, 'Asset.IsVisible') &&
      isOn(state, 'Asset.IsAsset') &&
      Boolean(selectOrder(state).AssetId || selectOrder(state).AssetLocationId),
    Card: AssetCard,
  },
  TasksCard: {
    // An order without tasks gets no card, even if the settings show tasks.
    isShown: state => isOn(state, 'WorkOrderTask.IsVisible') && selectCurrentTasks(state).length > 0,
    Card: TasksCard,
  },
});

additions.register({
  WorkOrderCreation: {
    icon: 'clipboard-text',
    label: 'commons:workOrderCreate',
    // Two independent conditions: the user's permission to write, and settings that allow a new
    // order from one of this type.
    isOffered: state =>
      canPerformAction(EPERMISSIONS_MOBILE.CREATE_WORKORDER, EPERMISSION_LEVEL.WRITE) &&
      selectCanCreateOrder(state, selectOrder(state).OrderTypeId ?? ''),
    // `getState` is that of the navigation, not of the store: it lists the open routes.
    open({ getState, jumpOnStack }) {
      // If the form is already open, it keeps its pictures.
      const isOpen = getState().routes.some(({ name }) => name === ERoute.WORK_ORDER_CREATION);
      // A form that opens afresh must not start with pictures staged for an earlier one, so they
      // are cleared before the jump.
      if (!isOpen) store.dispatch.attachments.clearCacheAttachment('WorkOrder');
      jumpOnStack(ERoute.WORK_ORDER_CREATION, { isFollowUp: true });
    },
  },
  WorkOrderDetails: {
    icon: 'pencil',
    label: 'commons:workOrderEdit',
    // Depends on the settings alone. Unlike the creation above, no permission is checked here.
    isOffered: state => isOn(state, 'WorkOrderDetails.IsEditable'),
    open: ({ navigate }) => navigate(ERoute.ORDER_EDIT_MODAL),
  },
  AddTask: {
    icon: 'clipboard-text',
    label: 'screens:TaskAddModal.header',
    isOffered: state => isOn(state, 'WorkOrderTask.HasTaskCreation'),
    open: ({ navigate }) => navigate(ERoute.TASK_ADD_MODAL),
  },
});

// Runs once, on the first import, like the two registrations above. Until then `refusedOrders` has
// not received this function.
registerCorrection(correctRefused);
