/** The kinds of checklists. */
export const CheckListBlobType = {
  CHECKLIST: 'CHECKLIST',
  WORK_PERMIT: 'WORK_PERMIT',
  PRODUCT_FORM: 'PRODUCT_FORM',
  WORK_COMPLETE: 'WORK_COMPLETE',
  TEMPLATE: 'TEMPLATE',
  ASSET_CHECKLIST: 'ASSET_CHECKLIST',
} as const;
export type CheckListBlobType = (typeof CheckListBlobType)[keyof typeof CheckListBlobType];

/**
 * The kinds in `CheckList` records. Asset checklists have no kind of their own: they are recognised by the asset to
 * which they are attached.
 */
export const CheckListType = {
  CHECKLIST: 'CHECKLIST',
  WORK_PERMIT: 'WORK_PERMIT',
  PRODUCT_FORM: 'PRODUCT_FORM',
  WORK_COMPLETE: 'WORK_COMPLETE',
  TEMPLATE: 'TEMPLATE',
} as const;
export type CheckListType = (typeof CheckListType)[keyof typeof CheckListType];

/** The progress of a checklist, a section or an answer. */
export enum CheckListStatus {
  OPEN = 0,
  IN_PROGRESS = 1,
  COMPLETED = 2,
  COMPLETED_WITH_ERRORS = 3,
  FAILED = 4,
}

/** The values of `CheckListStatus` that an answer can have. */
export const AnswerValidity = {
  COMPLETED: 2,
  COMPLETED_WITH_ERRORS: 3,
  FAILED: 4,
} as const;
export type AnswerValidity = (typeof AnswerValidity)[keyof typeof AnswerValidity];

/** The rating of the inspected object that an option of a checklist stands for. */
export const ValidationSeverity = {
  OK: 'OK',
  NOK: 'NOK',
  NA: 'N/A',
} as const;
export type ValidationSeverity = (typeof ValidationSeverity)[keyof typeof ValidationSeverity];

/** The kinds of items in a checklist. */
export const ChecklistTypes = {
  SECTION: 'Section',
  SINGLE_SELECT: 'Single-Select',
  MULTI_SELECT: 'Multi-Select',
  TEXT: 'Text',
  SHORT_TEXT: 'Short-Text',
  UPLOAD: 'Upload',
  DATE: 'Date',
  DATE_TIME: 'Date-Time',
  NUMBER: 'Number',
  SIGNATURE: 'Signature',
} as const;
export type ChecklistTypes = (typeof ChecklistTypes)[keyof typeof ChecklistTypes];

/** The kinds of smart forms of an order. */
export const SMARTFORM_TYPES = {
  SMARTFORM: 'SMARTFORM',
  WORK_PERMIT: 'WORK_PERMIT',
  WORK_COMPLETE: 'WORK_COMPLETE',
} as const;
export type SMARTFORM_TYPES = (typeof SMARTFORM_TYPES)[keyof typeof SMARTFORM_TYPES];

export const SmartformQuestionType = {
  SHORT_TEXT: 'SHORT_TEXT',
  LONG_TEXT: 'LONG_TEXT',
  NUMBER: 'NUMBER',
  DATE: 'DATE',
  DATE_TIME: 'DATE_TIME',
  MULTIPLE_CHOICE: 'MULTIPLE_CHOICE',
  SINGLE_CHOICE: 'SINGLE_CHOICE',
  UPLOAD: 'UPLOAD',
  SIGNATURE: 'SIGNATURE',
  REPEATER_FIELD: 'REPEATER_FIELD',
} as const;
export type SmartformQuestionType = (typeof SmartformQuestionType)[keyof typeof SmartformQuestionType];

export const SmartFormStates = {
  OPEN: 'OPEN',
  IN_PROGRESS: 'IN_PROGRESS',
  /** Submitted. */
  COMPLETED: 'COMPLETED',
  COMPLETED_WITH_ERRORS: 'COMPLETED_WITH_ERRORS',
  FAILED: 'FAILED',
  /** Completely answered, but not yet submitted. */
  DONE: 'DONE',
} as const;
export type SmartFormStates = (typeof SmartFormStates)[keyof typeof SmartFormStates];

export const SmartFormAnswerValidity = {
  COMPLETED: 2,
  COMPLETED_WITH_ERRORS: 3,
  FAILED: 4,
} as const;
export type SmartFormAnswerValidity = (typeof SmartFormAnswerValidity)[keyof typeof SmartFormAnswerValidity];

/** The rating of the inspected object that an option of a smart form stands for. */
export const SmartFormValidationOption = {
  OK: 'ok',
  NOK: 'nok',
  NA: 'n/a',
} as const;
export type SmartFormValidationOption =
  (typeof SmartFormValidationOption)[keyof typeof SmartFormValidationOption];

/** The effect of a condition on its question or section. */
export const SmartFormAction = {
  HIDE: '1',
  SET_DEFAULT_ANSWER: '2',
  SHOW: '3',
} as const;
export type SmartFormAction = (typeof SmartFormAction)[keyof typeof SmartFormAction];

export const SmartFormParametersMatchType = {
  ANY: 'Any',
  ALL: 'All',
} as const;
export type SmartFormParametersMatchType =
  (typeof SmartFormParametersMatchType)[keyof typeof SmartFormParametersMatchType];

export const SmartFormCompareValue = {
  IS: '1',
  IS_NOT: '2',
} as const;
export type SmartFormCompareValue = (typeof SmartFormCompareValue)[keyof typeof SmartFormCompareValue];
