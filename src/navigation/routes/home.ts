import { orderRoutes } from './orderDetails';
import { menuAndSync, noteForm, type Routes, ticketParts } from './route';

/** The screens of an order as its preview opens them: locked, since the work hasn't begun. */
const previewRoutes: Routes = Object.fromEntries(
  Object.entries(orderRoutes).map(([name, route]) => [
    name,
    { ...route, params: { move: 'ORDER', ...route.params, isLocked: true } },
  ]),
);

const locked = { params: { isLocked: true } };

/** The order lists, and the preview of an order with the screens that it opens. */
export const homeRoutes: Routes = {
  ORDERS: {},
  ORDER: { onTablet: { header: menuAndSync } },
  ...previewRoutes,
  PRODUCTS_BATCH_LIST: { ...previewRoutes.PRODUCTS_BATCH_LIST, title: 'ProductsForm.unplannedProduct' },
  // On a tablet the list stays to the left of these, not the preview.
  DEVICE_NOTES: locked,
  DEVICE_REMOVAL: locked,
  DEVICE_LIST: locked,
  DEVICE_INSTALLATION: locked,
  CONTENT_FORM: { ...noteForm, ...locked },
  // What can be done before the work begins.
  WORK_ORDER_PERMITS: orderRoutes.WORK_ORDER_PERMITS,
  WORK_ORDER_CREATION: { title: 'WorkOrderCreation.header' },
  TICKET: { params: { move: 'ORDER', isLocked: false, creationType: 'IsCreation' } },
  ...ticketParts,
  REASSIGN_MODAL: {
    params: { isModal: true },
    modalTitle: 'WorkOrderReassignment.header',
    modalTitleIcon: 'mobile-screen-share',
    modalTitleIconSize: 20,
  },
};
