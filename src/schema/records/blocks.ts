// Fields that most kinds of record have. The app keeps unknown fields unchanged when it edits a record.

/** The last change: by whom, when, and whether it was a deletion ("X"). */
export const changeControl = {
  Deleted: 'text',
  Source: 'text',
  TempId: 'text',
  TimeStamp: 'time',
  UserId: 'text',
} as const;
export const expiringChangeControl = { ...changeControl, IsExpired: 'flag' } as const;
export const processedChangeControl = { ...expiringChangeControl, IsProcessed: 'flag' } as const;

/** "X" if the back end has processed the record. The device must not change it any more. */
export const cloudStatusControl = { SentToBackend: 'text', SentToBackendTimeStamp: 'time' } as const;
export const unassignableStatusControl = {
  ...cloudStatusControl,
  Unassigned: 'anything',
  UnassignedTimeStamp: 'time',
} as const;

export const controlData = { ReplicationTime: 'anything', SourceSystemID: 'anything' } as const;

/** A deletion in the back end. Deletions on the device are in `ChangeControl`. */
export const deletionControl = { DeletionTimeStamp: 'time', IsDeleted: 'flag' } as const;

/** A text in several languages. */
export const labels = [{ Language: 'text', Text: 'text' }] as const;

/** Which fields a form shows, and whether the user can or must fill them in. */
export const fieldSettings = [
  { IsEditable: 'flag', IsMandatory: 'flag', IsVisible: 'flag', Key: 'text' },
] as const;

/** Fields whose meaning each customer defines. `ExtensionField` records contain these definitions. */
export const extensionFields = {
  ExtensionFieldOne: 'texts or null',
  ExtensionFieldTwo: 'texts or null',
  ExtensionFieldThree: 'texts or null',
  ExtensionFieldFour: 'texts or null',
  ExtensionFieldFive: 'texts or null',
  ExtensionFieldSix: 'texts or null',
  ExtensionFieldSeven: 'texts or null',
  ExtensionFieldEight: 'texts or null',
  ExtensionFieldNine: 'texts or null',
  ExtensionFieldTen: 'texts or null',
} as const;

// Groups of columns that many tables have in the same order.

export const stampColumns = ['Deleted', 'Source', 'TimeStamp', 'UserId'] as const;

export const extensionColumns = [
  'ExtensionFieldEight',
  'ExtensionFieldFive',
  'ExtensionFieldFour',
  'ExtensionFieldNine',
  'ExtensionFieldOne',
  'ExtensionFieldSeven',
  'ExtensionFieldSix',
  'ExtensionFieldTen',
  'ExtensionFieldThree',
  'ExtensionFieldTwo',
] as const;
