/*
 * Describes the records about meters and measuring points as plain data: for each kind its key,
 * the types of its fields and the columns for queries. Nothing runs here apart from putting the
 * shared blocks in place. `as const` keeps the literal names, from which `ValueOf` can derive the
 * type of a record, and `satisfies Kinds` checks the shape without widening them. It also rejects
 * a kind whose name isn't a pool. Since `ValueOf` makes the fields of a record optional, code that
 * reads one must expect `undefined` even for its key.
 */
import type { Kinds } from '../fields';
import {
  changeControl,
  cloudStatusControl,
  controlData,
  expiringChangeControl,
  stampColumns,
} from './blocks';

/** A meter that was installed or removed. */
const replacedDevice = {
  ActionDate: 'time',
  AdditionalDevices: [{ AssetId: 'text', ProductId: 'text', SerialNumber: 'text' }],
  AssetId: 'text',
  IsActionPossible: 'flag',
  IsReadingPossible: 'flag',
  MeterReadings: [{ Code: 'text', RegisterNumber: 'text', Value: 'number' }],
  ProductId: 'text',
  ReadingNoteId: 'text',
  Remark: 'text',
  SerialNumber: 'text',
  StorageLocationId: 'text',
  // Missing in the back end's list, see `elements.ts`.
  TimeStamp: 'time',
} as const;

/**
 * The compiler checks neither keys nor columns against `fields`, as both are plain strings there:
 * whoever renames a field must also change the columns and paths that name it. Both halves of a
 * replacement share one block, so a path has to say which is meant: `InstallationAssetId` reads
 * `AssetId` within `Installation`, `RemovalAssetId` the one within `Removal`. `stampColumns` only
 * fits where its four names stand together in that order. `MeasuringDocument` has `Source` before
 * `Deleted`, so its columns are written out. `columns` can lack the key, as in
 * `MeasuringDefinition`, because that is added anyway. Names in `moreColumns` don't get into the
 * `Indexed` lists of `fieldLists.ts`, which read `columns` alone.
 */
export const readings = {
  /** A measuring point of an asset. */
  MeasuringDefinition: {
    key: 'MeasuringDefinitionId',
    fields: {
      CatalogId: 'text',
      CatalogType: 'text',
      ChangeControl: changeControl,
      CodeGroup: 'text',
      CodeGroupId: 'text',
      ControlData: controlData,
      Description: 'text',
      HasLowerLimit: 'flag',
      HasUpperLimit: 'flag',
      IsCounter: 'flag',
      IsLowerLimitIncluded: 'flag',
      IsUpperLimitIncluded: 'flag',
      LowerLimit: 'number',
      MeasuringDefinitionId: 'text',
      MeasuringPosition: 'text',
      MeasuringType: 'text',
      MeasuringUnit: 'text',
      ObjectId: 'text',
      ObjectType: 'text',
      Organizations: ['text'],
      PriorMeasurements: [{ CapturedValue: 'digits', Date: 'time', Unit: 'text' }],
      UpperLimit: 'number',
    },
    columns: ['ObjectId', 'ObjectType', ...stampColumns],
  },
  /** A reading at a measuring point. */
  MeasuringDocument: {
    key: 'MeasuringDocumentId',
    fields: {
      CapturedValue: 'text',
      ChangeControl: expiringChangeControl,
      CloudStatusControl: cloudStatusControl,
      MeasuringDefinitionId: 'text',
      MeasuringDocumentId: 'text',
      ObjectId: 'text',
      ObjectType: 'text',
      OrganizationId: 'text',
      TicketId: 'text',
      WorkOrderSchedulingAssignmentId: 'text',
    },
    columns: [
      'ObjectId',
      'ObjectType',
      'SentToBackend',
      'SentToBackendTimeStamp',
      'Source',
      'Deleted',
      'TimeStamp',
      'WorkOrderSchedulingAssignmentId',
      'UserId',
      'IsExpired',
    ],
    moreColumns: ['MeasuringDefinitionId'],
  },
  DeviceReplacement: {
    key: 'DeviceReplacementId',
    fields: {
      ChangeControl: expiringChangeControl,
      CloudStatusControl: cloudStatusControl,
      DeviceReplacementId: 'text',
      Installation: replacedDevice,
      Removal: replacedDevice,
      WorkOrderId: 'text',
      WorkOrderSchedulingAssignmentId: 'text',
    },
    columns: [
      { InstallationAssetId: 'Installation.AssetId' },
      { InstallationProductId: 'Installation.ProductId' },
      { InstallationReadingNoteId: 'Installation.ReadingNoteId' },
      { InstallationStorageLocationId: 'Installation.StorageLocationId' },
      { RemovalAssetId: 'Removal.AssetId' },
      { RemovalProductId: 'Removal.ProductId' },
      { RemovalReadingNoteId: 'Removal.ReadingNoteId' },
      { RemovalStorageLocationId: 'Removal.StorageLocationId' },
      'DeviceReplacementId',
      'Deleted',
      'IsExpired',
      'Source',
      'TimeStamp',
      'UserId',
      'WorkOrderId',
      'WorkOrderSchedulingAssignmentId',
      'SentToBackendTimeStamp',
      'SentToBackend',
    ],
  },
  /** A reason that the technician can give for a reading, in one language. */
  ReadingNote: {
    key: 'ReadingNoteId',
    fields: {
      Comment: { IsMandatory: 'flag' },
      KeepOnDevice: 'flag',
      Language: 'text',
      ReadingNoteId: 'text',
      Text: 'text',
      // Missing in the back end's list, but used in queries (as 1 or 0).
      IsDeviceReplacement: 'number',
    },
    columns: ['ReadingNoteId', 'Language', 'Text'],
    moreColumns: ['IsDeviceReplacement'],
  },
  /** A type of hint about a device, in one language. */
  HintsType: {
    key: 'HintsTypeId',
    fields: {
      HintsTypeId: 'text',
      Language: 'text',
      Text: 'text',
      Type: 'text',
    },
    columns: ['Language', 'Type'],
  },
} as const satisfies Kinds;
