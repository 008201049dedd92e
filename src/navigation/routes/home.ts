import { FILTER_TYPES, SMARTFORM_TYPES } from '~/schema';
import { assetForms, assetPicker, menuAndSync, noteForm, type Routes, ticketParts } from './route';

/**
 * The order lists, and the preview of an order with the screens that it opens. They are locked, since the order's work
 * hasn't begun.
 */
export const homeRoutes: Routes = {
  ORDERS: {},
  ORDER: { onTablet: { header: menuAndSync } },
  TICKET: {
    params: { move: 'ORDER', isLocked: false, creationType: 'IsCreation' },
  },
  ...ticketParts,
  WORK_ORDER_PERMITS: {
    onTablet: { params: { isModal: true } },
    modalTitle: 'WorkOrderPermit.navHeader',
    modalTitleIcon: 'rule',
    modalTitleIconSize: 20,
  },
  WORK_ORDER_CREATION: { title: 'WorkOrderCreation.header' },
  ASSET_DESCRIPTION: assetForms.description,
  DEVICE_NOTES: { params: { isLocked: true } },
  DEVICE_REMOVAL: { params: { isLocked: true } },
  DEVICE_LIST: { params: { isLocked: true } },
  DEVICE_INSTALLATION: { params: { isLocked: true } },
  CLASSIFICATION_FORM: { params: { move: 'ASSETS', isLocked: true } },
  ASSET_PICKER_VIEW: { ...assetPicker, params: { move: 'ASSETS' } },
  DOCUMENTS: { params: { move: 'ORDER' } },
  DOCUMENT_VIEWER: { params: { move: 'DOCUMENTS' } },
  HISTORY: { params: { move: 'ASSETS' } },
  COMMENTS: { params: { move: 'ORDER', isLocked: true } },
  FOLLOW_TASK_LIST: { params: { move: 'ORDER', isLocked: true } },
  CONTENT_FORM: { ...noteForm, params: { isLocked: true } },
  CHECKLIST: { params: { move: 'ORDER', isLocked: true } },
  CHECKLIST_FORM: {
    params: { move: ['CHECKLIST', 'ASSET_CHECKLISTS'], isLocked: true },
  },
  LINKS: { params: { move: 'ORDER', isLocked: true } },
  EXTENSION_FIELDS: { params: { move: 'ORDER', isLocked: true } },
  TIME_CONFIRMATION_LIST: {
    params: { move: 'ORDER', isLocked: true },
  },
  PRODUCTS_BATCH_LIST: { title: 'ProductsForm.unplannedProduct', params: { move: 'ORDER', isLocked: true } },
  PRODUCTS_LIST: { params: { move: 'ORDER', isLocked: true } },
  PRODUCTS_FORM: { params: { move: 'ORDER', isLocked: true } },
  NON_STOCK_PRODUCT_FORM: { params: { move: 'ORDER', isLocked: true } },
  IMAGE_LIST: { params: { move: 'ORDER', isLocked: true } },
  TOOL_LIST: { params: { move: 'ORDER', isLocked: true } },
  TOOL_DETAILS: { params: { move: 'TOOL_LIST', isLocked: true } },
  TOOL_ATTACHMENT_LIST: {
    params: { move: 'TOOL_DETAILS', isLocked: true },
  },
  DOCUMENT_VIEWER_TOOL_ATTACHMENT: {
    params: { move: 'TOOL_ATTACHMENT_LIST', isLocked: true },
  },
  PARTNER_LIST: { params: { move: 'ORDER', isLocked: true } },
  PARTNER_DETAILS: { params: { move: 'PARTNER_LIST', isLocked: true } },
  TASK: { params: { move: 'ORDER', isLocked: true } },
  ASSET_LIST: {
    params: { move: 'ORDER', isLocked: true, isAssetBrowser: false },
  },
  EXTERNAL_CATALOG: { params: { move: 'ORDER', isLocked: true } },
  EDIT_PRODUCT_FORM: { params: { move: 'ORDER', isLocked: true } },
  TIME_CONFIRMATION_FORM: {
    params: { move: 'TIME_CONFIRMATION_LIST', isLocked: true },
  },
  ORDER_DESCRIPTION: { params: { move: 'ORDER' } },
  CONTACTS: { params: { move: 'ORDER', isLocked: true } },
  COMPONENT_EXCHANGE: { params: { move: 'ORDER', isLocked: true } },
  ASSETS: { params: { move: 'ORDER', isLocked: true } },
  MEASUREMENT_POINTS: { params: { move: 'ASSETS', isLocked: true } },
  IMAGE_EDITOR: { params: { move: 'TICKET', isLocked: true } },
  REASSIGN_MODAL: {
    params: { isModal: true },
    modalTitle: 'WorkOrderReassignment.header',
    modalTitleIcon: 'mobile-screen-share',
    modalTitleIconSize: 20,
  },
  ASSET_HIERARCHY: { params: { move: 'ASSETS' } },
  TICKET_LIST_DETAILS: {
    params: { move: 'ORDER', isLocked: true, type: FILTER_TYPES.tickets },
  },
  ASSET_CHECKLISTS: { params: { move: 'ASSETS' } },
  SMARTFROM_LIST: {
    params: { move: 'ORDER', isLocked: true, mode: SMARTFORM_TYPES.SMARTFORM },
  },
  SMARTFROM: { params: { isLocked: true, mode: SMARTFORM_TYPES.SMARTFORM } },
  WORK_ORDER_HISTORY: { params: { move: 'ASSETS', isAssetBrowser: false } },
  TICKET_HISTORY: { params: { move: 'ASSETS', isAssetBrowser: false } },
};
