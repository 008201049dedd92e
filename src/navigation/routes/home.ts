import { FILTER_TYPES, SMARTFORM_TYPES } from '~/schema';
import { assetPicker, menuAndSync, noteForm, type Routes, ticketParts } from './route';

/**
 * The order lists, and the preview of an order with the screens that it opens. They are locked, since the order's work
 * hasn't begun.
 */
export const homeRoutes: Routes = {
  ORDERS: { title: 'Orders.navHeader' },
  ORDER: { title: 'OrderDetails.navHeader', onTablet: { header: menuAndSync } },
  TICKET: {
    title: 'Ticket.navHeader',
    params: { move: 'ORDER', isLocked: false, creationType: 'IsCreation' },
  },
  ...ticketParts,
  WORK_ORDER_PERMITS: {
    title: 'WorkOrderPermit.navHeader',
    onTablet: { params: { isModal: true } },
    modalTitle: 'WorkOrderPermit.navHeader',
    modalTitleIcon: 'rule',
    modalTitleIconSize: 20,
  },
  WORK_ORDER_CREATION: { title: 'WorkOrderCreation.header' },
  ASSET_DESCRIPTION: {
    title: 'Asset.navHeader',
    modalTitle: 'Assets.description.title',
    modalTitleIcon: 'sort-variant',
    modalTitleIconSize: 18,
    modalStyles: { width: '70%' },
  },
  DEVICE_NOTES: { title: 'DeviceNotes.navHeader', params: { isLocked: true } },
  DEVICE_REMOVAL: { title: 'DeviceReplacement.removal.navHeader', params: { isLocked: true } },
  DEVICE_LIST: { title: 'DeviceReplacement.installation.navHeader', params: { isLocked: true } },
  DEVICE_INSTALLATION: { title: 'DeviceReplacement.installation.navHeader', params: { isLocked: true } },
  CLASSIFICATION_FORM: { title: 'Classifications.navHeader', params: { move: 'ASSETS', isLocked: true } },
  ASSET_PICKER_VIEW: { ...assetPicker, params: { move: 'ASSETS' } },
  DOCUMENTS: { title: 'Documents.navHeader', params: { move: 'ORDER' } },
  DOCUMENT_VIEWER: { title: 'Document.navHeader', params: { move: 'DOCUMENTS' } },
  HISTORY: { title: 'History.navHeader', params: { move: 'ASSETS' } },
  COMMENTS: { title: 'CommentsList.navHeader', params: { move: 'ORDER', isLocked: true } },
  FOLLOW_TASK_LIST: { title: 'FollowList.navHeader', params: { move: 'ORDER', isLocked: true } },
  CONTENT_FORM: { ...noteForm, params: { isLocked: true } },
  CHECKLIST: { title: 'Checklist.navHeader', params: { move: 'ORDER', isLocked: true } },
  CHECKLIST_FORM: {
    title: 'Checklist.navHeader',
    params: { move: ['CHECKLIST', 'ASSET_CHECKLISTS'], isLocked: true },
  },
  LINKS: { title: 'Links.navHeader', params: { move: 'ORDER', isLocked: true } },
  EXTENSION_FIELDS: { title: 'ExtensionFields.navHeader', params: { move: 'ORDER', isLocked: true } },
  TIME_CONFIRMATION_LIST: {
    title: 'TimeConfirmationList.navHeader',
    params: { move: 'ORDER', isLocked: true },
  },
  PRODUCTS_BATCH_LIST: { title: 'ProductsForm.unplannedProduct', params: { move: 'ORDER', isLocked: true } },
  PRODUCTS_LIST: { title: 'ProductsList.navHeader', params: { move: 'ORDER', isLocked: true } },
  PRODUCTS_FORM: { title: 'ProductsForm.navHeader', params: { move: 'ORDER', isLocked: true } },
  NON_STOCK_PRODUCT_FORM: { title: 'NonStockProducts.navHeader', params: { move: 'ORDER', isLocked: true } },
  IMAGE_LIST: { title: 'ImageList.navHeader', params: { move: 'ORDER', isLocked: true } },
  TOOL_LIST: { title: 'ToolList.navHeader', params: { move: 'ORDER', isLocked: true } },
  TOOL_DETAILS: { title: 'ToolDetails.navHeader', params: { move: 'TOOL_LIST', isLocked: true } },
  TOOL_ATTACHMENT_LIST: {
    title: 'ToolAttachment.navHeader',
    params: { move: 'TOOL_DETAILS', isLocked: true },
  },
  DOCUMENT_VIEWER_TOOL_ATTACHMENT: {
    title: 'Document.navHeader',
    params: { move: 'TOOL_ATTACHMENT_LIST', isLocked: true },
  },
  PARTNER_LIST: { title: 'PartnerList.navHeader', params: { move: 'ORDER', isLocked: true } },
  PARTNER_DETAILS: { title: 'PartnerDetails.navHeader', params: { move: 'PARTNER_LIST', isLocked: true } },
  TASK: { title: 'Tasks.navHeader', params: { move: 'ORDER', isLocked: true } },
  ASSET_LIST: {
    title: 'AssetList.navHeader',
    params: { move: 'ORDER', isLocked: true, isAssetBrowser: false },
  },
  EXTERNAL_CATALOG: { title: 'ExternalCatalog.navHeader', params: { move: 'ORDER', isLocked: true } },
  EDIT_PRODUCT_FORM: { title: 'ProductsForm.unplannedProduct', params: { move: 'ORDER', isLocked: true } },
  TIME_CONFIRMATION_FORM: {
    title: 'TimeCapture.navHeader',
    params: { move: 'TIME_CONFIRMATION_LIST', isLocked: true },
  },
  ORDER_DESCRIPTION: { title: 'OrderDescription.navHeader', params: { move: 'ORDER' } },
  CONTACTS: { title: 'Contacts.navHeader', params: { move: 'ORDER', isLocked: true } },
  COMPONENT_EXCHANGE: { title: 'ComponentExchange.navHeader', params: { move: 'ORDER', isLocked: true } },
  ASSETS: { title: 'Asset.navHeader', params: { move: 'ORDER', isLocked: true } },
  MEASUREMENT_POINTS: { title: 'MeasurementPoints.navHeader', params: { move: 'ASSETS', isLocked: true } },
  IMAGE_EDITOR: { title: 'ImageEditor.navHeader', params: { move: 'TICKET', isLocked: true } },
  REASSIGN_MODAL: {
    title: 'WorkOrderReassignment.header',
    params: { isModal: true },
    modalTitle: 'WorkOrderReassignment.header',
    modalTitleIcon: 'mobile-screen-share',
    modalTitleIconSize: 20,
  },
  ASSET_HIERARCHY: { title: 'Asset.navHeader', params: { move: 'ASSETS' } },
  TICKET_LIST_DETAILS: {
    title: 'TicketList.navHeader',
    params: { move: 'ORDER', isLocked: true, type: FILTER_TYPES.tickets },
  },
  ASSET_CHECKLISTS: { title: 'Checklist.navHeader', params: { move: 'ASSETS' } },
  SMARTFROM_LIST: {
    title: 'SmartFormList.navHeader',
    params: { move: 'ORDER', isLocked: true, mode: SMARTFORM_TYPES.SMARTFORM },
  },
  SMARTFROM: { title: 'SmartForm.navHeader', params: { isLocked: true, mode: SMARTFORM_TYPES.SMARTFORM } },
  WORK_ORDER_HISTORY: { title: 'AssetBrowser.navHeader', params: { move: 'ASSETS', isAssetBrowser: false } },
  TICKET_HISTORY: { title: 'AssetBrowser.navHeader', params: { move: 'ASSETS', isAssetBrowser: false } },
};
