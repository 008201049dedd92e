// Codes of the back end and its other clients. The app itself doesn't use them.

export const CertificateStatusCategoryType = {
  VALID: 'VALID',
  INVALID: 'INVALID',
} as const;
/**
 * The type shares its name with the constant and is the union of its values, here `'VALID' |
 * 'INVALID'`. Without `as const` the values would widen to `string`, and the type would accept any
 * text. The other pairs below work the same way, so a new entry in a constant extends its type by
 * itself.
 */
export type CertificateStatusCategoryType =
  (typeof CertificateStatusCategoryType)[keyof typeof CertificateStatusCategoryType];

/**
 * The keys and values are spelled differently: the type accepts `'WorkOrder'`, but not
 * `'WORK_ORDER'`.
 */
export const StatusCategoryObjectType = {
  WORK_ORDER: 'WorkOrder',
  TICKET: 'Ticket',
  CERTIFICATE: 'Certificate',
} as const;
export type StatusCategoryObjectType =
  (typeof StatusCategoryObjectType)[keyof typeof StatusCategoryObjectType];

/**
 * `PARTIALLY_COMPLETED` is a value of its own, so a comparison with `COMPLETED` doesn't cover it.
 */
export const ProductStatuses = {
  OPEN: 'OPEN',
  COMPLETED: 'COMPLETED',
  PARTIALLY_COMPLETED: 'PARTIALLY_COMPLETED',
} as const;
export type ProductStatuses = (typeof ProductStatuses)[keyof typeof ProductStatuses];

/**
 * Changing is called `EDIT` here but `UPDATE` in `ChangeLogTypes`, so the two can't be used for
 * each other, although `CREATE` and `DELETE` are the same in both.
 */
export const Permission = {
  CREATE: 'CREATE',
  DELETE: 'DELETE',
  EDIT: 'EDIT',
  EXPORT: 'EXPORT',
  VIEW: 'VIEW',
} as const;
export type Permission = (typeof Permission)[keyof typeof Permission];

export const STANDARD_ROLES = {
  ADMIN: 'ADMIN',
} as const;
/**
 * With a single entry the union is just the literal `'ADMIN'`.
 */
export type STANDARD_ROLES = (typeof STANDARD_ROLES)[keyof typeof STANDARD_ROLES];

export const AREAS = {
  BOOKMARK: 'BOOKMARK',
  COMPANY: 'COMPANY',
  DATA_ACCESS_GROUP: 'DATA_ACCESS_GROUP',
  FARM_ASSURANCE_PRODUCT: 'FARM_ASSURANCE_PRODUCT',
  ROLE: 'ROLE',
  SEARCH_BY_BOOKMARK: 'SEARCH_BY_BOOKMARK',
  USER: 'USER',
} as const;
export type AREAS = (typeof AREAS)[keyof typeof AREAS];

/**
 * The scores are digits in strings, not numbers. Adding two of them joins the text: `'2' + '3'`
 * gives `'23'`, so convert them before calculating. Comparing them by order works as they are,
 * because each has one digit.
 */
export const ChecklistScores = {
  PossibilityExcluded: '0',
  Improbable: '1',
  Remote: '2',
  Occasional: '3',
  Probable: '4',
  Frequent: '5',
} as const;
export type ChecklistScores = (typeof ChecklistScores)[keyof typeof ChecklistScores];

/**
 * Key and value are equal in each entry, so either can be used to look up the other. Most keys
 * contain hyphens and need brackets: `ChecklistRiskCategories['forced-labor']`.
 */
export const ChecklistRiskCategories = {
  'child-labor': 'child-labor',
  'forced-labor': 'forced-labor',
  slavery: 'slavery',
  'occupational-safety': 'occupational-safety',
  'disregard-for-freedom-of-association': 'disregard-for-freedom-of-association',
  'unequal-treatment-in-employment': 'unequal-treatment-in-employment',
  'inadequate-wage': 'inadequate-wage',
  'harmful-soil-water-and-air-pollution': 'harmful-soil-water-and-air-pollution',
  'forced-eviction': 'forced-eviction',
  'contracting-security-companies-with-risk-of-violations':
    'contracting-security-companies-with-risk-of-violations',
  'mercury-ban': 'mercury-ban',
  'ban-on-persistent-organic-pollutants': 'ban-on-persistent-organic-pollutants',
  'ban-on-the-export-of-hazardous-waste': 'ban-on-the-export-of-hazardous-waste',
} as const;
export type ChecklistRiskCategories = (typeof ChecklistRiskCategories)[keyof typeof ChecklistRiskCategories];

/**
 * A second name for the same object, not a copy. Entries added above appear here, too.
 */
export const ChecklistRiskCategoriesMap = ChecklistRiskCategories;

export const PrefillTypes = {
  QUESTION: 'QUESTION',
  SECTION: 'SECTION',
} as const;
export type PrefillTypes = (typeof PrefillTypes)[keyof typeof PrefillTypes];

/**
 * The values are mixed-case texts, one with a space in it. They have to match to the letter.
 */
export const EvaluationTypes = {
  SELF: 'Self',
  FOR_EXTERN: 'For Extern',
} as const;
export type EvaluationTypes = (typeof EvaluationTypes)[keyof typeof EvaluationTypes];

/**
 * Not interchangeable with `SmartFormScoringResults`: failure is `'FAILED'` here and `'failed'`
 * there, success `'SUCCESSFUL'` here and `'success'` there.
 */
export const SmartFormResultStates = {
  SUCCESSFUL: 'SUCCESSFUL',
  FAILED: 'FAILED',
} as const;
export type SmartFormResultStates = (typeof SmartFormResultStates)[keyof typeof SmartFormResultStates];

/**
 * Has more outcomes than `SmartFormResultStates`: a result can also be open, resolved or without
 * validation, so it can't be mapped to success or failure by one comparison.
 */
export const SmartFormScoringResults = {
  FAILED: 'failed',
  RESOLVED: 'resolved',
  NO_VALIDATION: 'no-validation',
  SUCCESS: 'success',
  OPEN: 'open',
} as const;
export type SmartFormScoringResults = (typeof SmartFormScoringResults)[keyof typeof SmartFormScoringResults];

/**
 * Shares only `'WorkOrder'` with `ObjectTypes`; assets and asset models are missing there.
 */
export const SmartFormObjectType = {
  WORK_ORDER: 'WorkOrder',
  ASSET: 'Asset',
  ASSET_MODEL: 'AssetModel',
} as const;
export type SmartFormObjectType = (typeof SmartFormObjectType)[keyof typeof SmartFormObjectType];

/**
 * Key and value are equal throughout, so a code received as text can be checked with `code in
 * ResponseErrors`.
 */
export const ResponseErrors = {
  INVALID_DATA: 'INVALID_DATA',
  INVALID_KEY: 'INVALID_KEY',
  PERMISSION_DENIED: 'PERMISSION_DENIED',
  POTENTIAL_ORPHAN: 'POTENTIAL_ORPHAN',
  MISSING_DATA: 'MISSING_DATA',
  ORGANIZATION_MISSING_DATA: 'ORGANIZATION_MISSING_DATA',
  COULD_NOT_CREATE: 'COULD_NOT_CREATE',
  IS_DUPLICATE: 'IS_DUPLICATE',
  ID_TOO_LONG: 'ID_TOO_LONG',
  NOT_FOUND: 'NOT_FOUND',
  ARCHIVED: 'ARCHIVED',
  SETTING_WITH_ORG_EXISTS: 'SETTING_WITH_ORG_EXISTS',
  COULD_NOT_UPDATE: 'COULD_NOT_UPDATE',
  CONTACT_MISSING_DATA: 'CONTACT_MISSING_DATA',
  DELETE_REFERENCED_ENTRY: 'DELETE_REFERENCED_ENTRY',
  INTERNAL_ERROR: 'INTERNAL_ERROR',
  MISSING_CSV_DATA: 'MISSING_CSV_DATA',
  INVALID_ADDRESS: 'INVALID_ADDRESS',
  NO_ACCESS: 'NO_ACCESS',
} as const;
export type ResponseErrors = (typeof ResponseErrors)[keyof typeof ResponseErrors];

/**
 * `JPG` has the registered name `image/jpeg`; `image/jpg` would not match. `EXCEL` is the type of
 * the older `.xls` files, while `.xlsx` files have another one.
 */
export const MimeTypes = {
  PDF: 'application/pdf',
  PNG: 'image/png',
  JPG: 'image/jpeg',
  EXCEL: 'application/vnd.ms-excel',
} as const;
export type MimeTypes = (typeof MimeTypes)[keyof typeof MimeTypes];

export const MobileSettingsType = {
  DEFAULT: 'DEFAULT',
  CUSTOM: 'CUSTOM',
} as const;
export type MobileSettingsType = (typeof MobileSettingsType)[keyof typeof MobileSettingsType];

export const RequestMethod = {
  GET: 'GET',
  POST: 'POST',
} as const;
export type RequestMethod = (typeof RequestMethod)[keyof typeof RequestMethod];

export const ChangeLogTypes = {
  CREATE: 'CREATE',
  UPDATE: 'UPDATE',
  DELETE: 'DELETE',
} as const;
export type ChangeLogTypes = (typeof ChangeLogTypes)[keyof typeof ChangeLogTypes];

/**
 * A single value without a type of its own; `typeof DEFAULT_WOSA` gives the literal.
 */
export const DEFAULT_WOSA = 'DEFAULT_WOSA';

/**
 * The spelling of the values is mixed: the contexts equal their keys, while the confirmations and
 * the message are written like `'TimeConfirmation'`. Use the entries rather than typing the text.
 */
export const UnassignmentTypes = {
  WOSA_CONTEXT: 'WOSA_CONTEXT',
  ORDER_CONTEXT: 'ORDER_CONTEXT',
  TICKET_CONTEXT: 'TICKET_CONTEXT',
  TIME_CONFIRMATION: 'TimeConfirmation',
  PRODUCT_CONFIRMATION: 'ProductConfirmation',
  NOTIFICATION_MESSAGE: 'NotificationMessage',
  METERING_CONTEXT: 'METERING_CONTEXT',
} as const;
export type UnassignmentTypes = (typeof UnassignmentTypes)[keyof typeof UnassignmentTypes];

/**
 * Contains the three values of `StatusCategoryObjectType` and `'Link'`. A value of that type
 * therefore fits here, but not the other way round.
 */
export const ObjectTypes = {
  WORK_ORDER: 'WorkOrder',
  TICKET: 'Ticket',
  LINK: 'Link',
  CERTIFICATE: 'Certificate',
} as const;
export type ObjectTypes = (typeof ObjectTypes)[keyof typeof ObjectTypes];

/**
 * A flat list: `MANUFACTURER_DETAILS` stands beside the single manufacturer fields, and nothing
 * here ties it to them.
 */
export const MobileAssetConfigurationFields = {
  TYPE: 'TYPE',
  CATEGORY: 'CATEGORY',
  STATUS: 'STATUS',
  DESCRIPTION: 'DESCRIPTION',
  CUSTOMER: 'CUSTOMER',
  ADDRESS: 'ADDRESS',
  MANUFACTURER_DETAILS: 'MANUFACTURER_DETAILS',
  MANUFACTURER_NAME: 'MANUFACTURER_NAME',
  MANUFACTURER_MODEL_NUMBER: 'MANUFACTURER_MODEL_NUMBER',
  MANUFACTURER_PART_NUMBER: 'MANUFACTURER_PART_NUMBER',
  MANUFACTURER_SERIAL_NUMBER: 'MANUFACTURER_SERIAL_NUMBER',
  MANUFACTURER_COUNTRY: 'MANUFACTURER_COUNTRY',
  MANUFACTURER_CONSTRUCTION_YEAR: 'MANUFACTUR_CONSTRUCTION_YEAR',
  EXTENSION_FIELDS: 'EXTENSION_FIELDS',
  MEASUREMENT_POINTS: 'MEASUREMENT_POINTS',
  CLASSIFICATIONS: 'CLASSIFICATIONS',
  WARRANTY: 'WARRANTY',
  HISTORY: 'HISTORY',
} as const;
export type MobileAssetConfigurationFields =
  (typeof MobileAssetConfigurationFields)[keyof typeof MobileAssetConfigurationFields];
