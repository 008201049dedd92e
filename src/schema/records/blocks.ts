// What most kinds of record have in common. What the app doesn't read it carries along unchanged.

/** Who wrote the record last, when, and whether the device deleted it ("X"). */
export const changeControl = {
  Deleted: 'text',
  Source: 'text',
  TempId: 'text',
  TimeStamp: 'time',
  UserId: 'text',
} as const;
export const expiringChangeControl = { ...changeControl, IsExpired: 'flag' } as const;
export const processedChangeControl = { ...expiringChangeControl, IsProcessed: 'flag' } as const;

/** "X" once the back end has taken the record over: from then on the device leaves it as it is. */
export const cloudStatusControl = { SentToBackend: 'text', SentToBackendTimeStamp: 'time' } as const;
export const unassignableStatusControl = {
  ...cloudStatusControl,
  Unassigned: 'anything',
  UnassignedTimeStamp: 'time',
} as const;

export const controlData = { ReplicationTime: 'anything', SourceSystemID: 'anything' } as const;

/** A deletion in the back end; the device's own deletion stands in the change stamp. */
export const deletionControl = { DeletionTimeStamp: 'time', IsDeleted: 'flag' } as const;

/** A text in several languages. */
export const labels = [{ Language: 'text', Text: 'text' }] as const;

/** Which fields a form shows, lets the user change and requires. */
export const fieldSettings = [
  { IsEditable: 'flag', IsMandatory: 'flag', IsVisible: 'flag', Key: 'text' },
] as const;

/** Fields that each customer defines for themselves; `ExtensionField` records say what they are. */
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

// Runs of columns that stand in the same order in many tables.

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
