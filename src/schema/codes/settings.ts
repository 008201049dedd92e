/** How the tasks of an order are distributed among assignments. */
export const AssessmentType = {
  /** An assignment covers all tasks of its order. */
  ORDER_LEVEL: 'ORDER_LEVEL',
  /** An assignment covers some tasks. */
  PACKAGE_LEVEL: 'PACKAGE_LEVEL',
  /** An assignment covers a single task. */
  TASK_LEVEL: 'TASK_LEVEL',
} as const;
export type AssessmentType = (typeof AssessmentType)[keyof typeof AssessmentType];

/** The users that a picker offers. */
export const UserSelectionTypes = {
  /** The colleagues in the user's organisations. */
  ORGANIZATION: 'ORGANIZATION',
  /** The colleagues who work on the same assignment. */
  WOSA_CONTEXT: 'WOSA_CONTEXT',
} as const;
export type UserSelectionTypes = (typeof UserSelectionTypes)[keyof typeof UserSelectionTypes];

/** The fields of an order's card that the settings can show. */
export const EWorkOrderDetailsFields = {
  ADDRESS: 'ADDRESS',
  ASSET_TEXT: 'ASSET_TEXT',
  ASSET_LOCATION: 'ASSET_LOCATION',
  STATUS: 'STATUS',
  PRIORITY: 'PRIORITY',
  PARTNER: 'PARTNER',
  PRODUCT_AVAILABILITY: 'PRODUCT_AVAILABILITY',
  PREFFERED_START_END_DATE: 'PREFFERED_START_END_DATE',
  PLANNED_START_END_DATE: 'PLANNED_START_END_DATE',
} as const;
export type EWorkOrderDetailsFields = (typeof EWorkOrderDetailsFields)[keyof typeof EWorkOrderDetailsFields];

/** The keys of `WorkOrders.Fields` in the mobile settings. Of these the app only reads that of the asset's location. */
export const MobileSettingsWOFields = {
  STATUS: 'STATUS',
  PRIORITY: 'PRIORITY',
  PARTNER: 'PARTNER',
  ASSET_TEXT: 'ASSET_TEXT',
  ASSET_LOCATION: 'ASSET_LOCATION',
} as const;
export type MobileSettingsWOFields = (typeof MobileSettingsWOFields)[keyof typeof MobileSettingsWOFields];

/** The fields and cards of an asset that the settings can show. */
export const AssetDetailsFields = {
  Asset_AssetId: 'Asset.AssetId',
  Asset_Title: 'Asset.Title',
  Asset_AssetTypeId: 'Asset.AssetTypeId',
  Asset_SerialNumber: 'Asset.SerialNumber',
  Asset_AssetStatusId: 'Asset.AssetStatusId',
  Asset_AssetCategoryId: 'Asset.AssetCategoryId',
  Asset_Warranties: 'Asset.Warranties',
  Asset_Description: 'Asset.Description',
  Asset_Customer: 'Asset.Customer',
  Asset_Address: 'Asset.Address',
  Asset_ExtensionFields: 'Asset.ExtensionFields',
  Asset_MeasurementPoints: 'Asset.MeasurementPoints',
  Asset_Classifications: 'Asset.Classifications',
  Asset_History: 'Asset.History',
  Asset_ManufacturerDetails: 'Asset.ManufacturerDetails',
  Manufacturer_Name: 'Asset.ManufacturerDetails.Name',
  Manufacturer_Country: 'Asset.ManufacturerDetails.Country',
  Manufacturer_Model: 'Asset.ManufacturerDetails.Model',
  Manufacturer_Year: 'Asset.ManufacturerDetails.Year',
  Manufacturer_SerialId: 'Asset.ManufacturerDetails.SerialId',
  Manufacturer_PartId: 'Asset.ManufacturerDetails.PartId',
  Ticket_History: 'Asset.Ticket.History',
  WorkOrder_History: 'Asset.WorkOrder.History',
} as const;
export type AssetDetailsFields = (typeof AssetDetailsFields)[keyof typeof AssetDetailsFields];

export const AssetAddressFields = {
  Asset_Name: 'Asset.Name',
  Asset_Street: 'Asset.Street',
  Asset_Location: 'Asset.Location',
} as const;
export type AssetAddressFields = (typeof AssetAddressFields)[keyof typeof AssetAddressFields];

/** The fields of the ticket form that the settings can show. They are also the paths of the form's values. */
export const ETICKET_SETTING_FIELDS = {
  DETAILS_TITLE: 'Details.Title',
  DETAILS_ASSET: 'Details.Asset',
  DETAILS_STATUS: 'Details.Status',
  DETAILS_REPORTER: 'Details.Reporter',
  DETAILS_PRIORITY: 'Details.Priority',
  DETAILS_DESCRIPTION: 'Details.Description',
  DETAILS_START_DATE: 'Details.StartDate',
  DETAILS_END_DATE: 'Details.EndDate',
  DETAILS_ORGANIZATION: 'Details.Organization',
  DAMAGE_LOCATION: 'Damage.Location',
  DAMAGE_START_DATE: 'Damage.StartDate',
  DAMAGE_END_DATE: 'Damage.EndDate',
  DAMAGE_HAS_BREAKDOWN: 'Damage.HasBreakDown',
  DAMAGE_BREAKDOWN_DURATION: 'Damage.BreakdownDuration',
  ITEMS_DAMAGE: 'Items.Damage',
  ITEMS_CAUSE: 'Items.Cause',
  ITEMS_CAUSE_DESCRIPTION: 'Items.CauseDescription',
  ITEMS_DAMAGE_DESCRIPTION: 'Items.DamageDescription',
  ITEMS_PART: 'Items.Part',
  TASKS_TASK: 'Tasks.Task',
  TASKS_TASK_DESCRIPTION: 'Tasks.TaskDescription',
  ACTIONS_ACTION: 'Actions.Action',
  ACTIONS_ACTION_DESCRIPTION: 'Actions.ActionDescription',
  IMAGE: 'Image',
} as const;
export type ETICKET_SETTING_FIELDS = (typeof ETICKET_SETTING_FIELDS)[keyof typeof ETICKET_SETTING_FIELDS];

/** What happens to a meter in an order. */
export const EMobileWorkOrderUtilitiesManagementProcessTypes = {
  INSTALLATION: 'INSTALLATION',
  REMOVAL: 'REMOVAL',
  REPLACEMENT: 'REPLACEMENT',
} as const;
export type EMobileWorkOrderUtilitiesManagementProcessTypes =
  (typeof EMobileWorkOrderUtilitiesManagementProcessTypes)[keyof typeof EMobileWorkOrderUtilitiesManagementProcessTypes];

export const EMobileWorkOrderUtilitiesManagementFields = {
  IMAGE_CAPTURE: 'IMAGE_CAPTURE',
  NOTES: 'NOTES',
  OUT_OF_RANGE_READINGS: 'OUT_OF_RANGE_READINGS',
} as const;
export type EMobileWorkOrderUtilitiesManagementFields =
  (typeof EMobileWorkOrderUtilitiesManagementFields)[keyof typeof EMobileWorkOrderUtilitiesManagementFields];

/** The comparison of a condition in the settings. */
export enum QueryOptions {
  EQUALS = 0,
  GREATER = 1,
  GREATEREQUALS = 2,
  SMALLER = 3,
  SMALLEREQUALS = 4,
  RANGE = 5,
  UNEQUAL = 6,
  EXISTS = 7,
  NOTEXISTS = 8,
}

/** How the results of several conditions are combined. */
export enum QueryOperator {
  AND = 0,
  OR = 1,
}
