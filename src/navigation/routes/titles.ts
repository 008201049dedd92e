/*
 * Gives each route that has a title the key of its default text, and derives from these keys the
 * type of the names that a stack's table may use. `ScreenText` comes from the first parameter of
 * the translate function for `screens`, so a misspelt key fails to compile. The `satisfies` clause
 * compares the table with the registered screens: a screen that is neither here nor in `Untitled`
 * is a type error, and so is an entry without a screen. At run time `listRoutes` looks up the
 * defaults here, and a test walks over the keys to find routes that are in no stack.
 */
import type { Translate } from '~/i18n';
import type { ScreenName } from '../screens';

/** The key of one of the screens' texts. */
export type ScreenText = Parameters<Translate<'screens'>>[0];

/** Screens without a title: tabs, and those that lie on top of everything else. */
type Untitled =
  | 'CALENDAR'
  | 'CAMERA'
  | 'DEV_SETTINGS'
  | 'FILTERS'
  | 'MAP'
  | 'ORDER_EDIT_MODAL'
  | 'POOL_STACK'
  | 'POPOVER'
  | 'TASK_ADD_MODAL';

/** The title of each route. The table of a stack only names a title that is different there. */
export const titles = {
  ADDITIONAL_DEVICES: 'DeviceReplacement.installation.navHeader',
  ASSETS: 'Asset.navHeader',
  ASSET_BROWSER: 'AssetBrowser.navHeader',
  ASSET_CHECKLISTS: 'Checklist.navHeader',
  ASSET_DESCRIPTION: 'Asset.navHeader',
  ASSET_DETAILS: 'Asset.navHeader',
  ASSET_HIERARCHY: 'Asset.navHeader',
  ASSET_LIST: 'AssetList.navHeader',
  ASSET_PICKER_VIEW: 'Asset.navHeader',
  CHECKLIST: 'Checklist.navHeader',
  CHECKLIST_FORM: 'Checklist.navHeader',
  CLASSIFICATION_FORM: 'Classifications.navHeader',
  COMMENTS: 'CommentsList.navHeader',
  COMPONENT_EXCHANGE: 'ComponentExchange.navHeader',
  CONTACTS: 'Contacts.navHeader',
  CONTENT_FORM: 'FollowForm.navHeader',
  DEVICE_INSTALLATION: 'DeviceReplacement.installation.navHeader',
  DEVICE_LIST: 'DeviceReplacement.installation.navHeader',
  DEVICE_NOTES: 'DeviceNotes.navHeader',
  DEVICE_REMOVAL: 'DeviceReplacement.removal.navHeader',
  DOCUMENTS: 'Documents.navHeader',
  DOCUMENT_VIEWER: 'Document.navHeader',
  DOCUMENT_VIEWER_TOOL_ATTACHMENT: 'Document.navHeader',
  EDIT_ASSET_MANUFACTURER: 'Assets.manufacturer',
  EDIT_PRODUCT_FORM: 'ProductsForm.unplannedProduct',
  EXTENSION_FIELDS: 'ExtensionFields.navHeader',
  EXTERNAL_CATALOG: 'ExternalCatalog.navHeader',
  FOLLOW_TASK_LIST: 'FollowList.navHeader',
  HISTORY: 'History.navHeader',
  IMAGE_EDITOR: 'ImageEditor.navHeader',
  IMAGE_LIST: 'ImageList.navHeader',
  INVENTORY: 'Inventory.navHeader',
  LINKS: 'Links.navHeader',
  MEASUREMENT_POINTS: 'MeasurementPoints.navHeader',
  NON_STOCK_PRODUCT_FORM: 'NonStockProducts.navHeader',
  NOTIFICATION_MESSAGE: 'NotificationMessages.navHeader',
  NOTIFICATION_MESSAGES_LIST: 'NotificationMessages.navHeader',
  ORDER: 'OrderDetails.navHeader',
  ORDERS: 'Orders.navHeader',
  ORDER_DESCRIPTION: 'OrderDescription.navHeader',
  ORDER_DETAILS: 'OrderDetails.navHeader',
  PARTNER_DETAILS: 'PartnerDetails.navHeader',
  PARTNER_LIST: 'PartnerList.navHeader',
  PRODUCTS_BATCH_LIST: 'ProductsBatchList.navHeader',
  PRODUCTS_FORM: 'ProductsForm.navHeader',
  PRODUCTS_LIST: 'ProductsList.navHeader',
  PRODUCT_DETAILS: 'ProductDetails.navHeader',
  REASSIGN_MODAL: 'WorkOrderReassignment.header',
  SIGNATURE: 'Signature.service.navHeader',
  SMARTFROM: 'SmartForm.navHeader',
  SMARTFROM_LIST: 'SmartFormList.navHeader',
  TASK: 'Tasks.navHeader',
  TEAM_BACKLOG_ASSIGNMENT: 'TeamBacklog.navHeader',
  TEAM_BACKLOG_ASSIGNMENTS: 'TeamBacklogAssignmentList.navHeader',
  TEAM_BACKLOG_DETAILS: 'TeamBacklog.navHeader',
  TEAM_BACKLOG_SCREEN: 'TeamBacklog.navHeader',
  TICKET: 'Ticket.navHeader',
  TICKET_ACTION_LIST: 'Ticket.actions.navHeader',
  TICKET_COMMENT_LIST: 'Ticket.comment.navHeader',
  TICKET_HISTORY: 'AssetBrowser.navHeader',
  TICKET_ITEM_EDIT: 'Ticket.items.navHeader',
  TICKET_ITEM_LIST: 'Ticket.items.navHeader',
  TICKET_LIST: 'TicketList.navHeader',
  TICKET_LIST_DETAILS: 'TicketList.navHeader',
  TICKET_TASK_LIST: 'Ticket.tasks.navHeader',
  TIMES: 'Times.navHeader',
  TIME_CAPTURE_MODAL: 'OrderDetails.navHeader',
  TIME_CONFIRMATION_EDIT_FORM: 'Time.navHeader',
  TIME_CONFIRMATION_FORM: 'TimeCapture.navHeader',
  TIME_CONFIRMATION_LIST: 'TimeConfirmationList.navHeader',
  TOOL_ATTACHMENT_LIST: 'ToolAttachment.navHeader',
  TOOL_DETAILS: 'ToolDetails.navHeader',
  TOOL_LIST: 'ToolList.navHeader',
  WORK_ORDER_COMPLETE_CHECKLIST: 'WorkOrderComplete.navHeader',
  WORK_ORDER_CREATION: 'WorkOrderCreation.navHeader',
  WORK_ORDER_HISTORY: 'AssetBrowser.navHeader',
  WORK_ORDER_PERMITS: 'WorkOrderPermit.navHeader',
} as const satisfies Record<Exclude<ScreenName, Untitled>, ScreenText>;

/**
 * Taken from the table's own keys, so a new entry above widens this type without further changes.
 * `Routes` accepts only these names, which means that an untitled screen such as `CAMERA` can't be
 * put into a stack's table. A new entry also needs a place in one of the tables, or the test of
 * the routes fails. The title here is only the default: `listRoutes` spreads the stack's route
 * after it, so `ASSETS` has 'Asset.navHeader' in general but 'AssetBrowser.navHeader' in the asset
 * browser.
 */
export type TitledRoute = keyof typeof titles;
