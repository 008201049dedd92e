/*
 * Builds the settings records of the demo: which parts are visible, editable or mandatory, which
 * status can follow which, and how a report is laid out. Small tables and flag objects come first
 * and are expanded into full records by mapping and spreading, and `settings` gathers the results
 * by record type. In `StatusFlow`, for example, the `TRAVEL_TO` entry of `steps` becomes a visible
 * record with one visible field, `IN_PROGRESS`. A status that is no key of `steps`, such as
 * `FINISHED`, gets no record there. Constants are evaluated from top to bottom, so each table has
 * to stand above the record that reads it.
 */
import {
  ActivityTypes,
  AssessmentType,
  AssetDetailsFields,
  EAssetType,
  EMobileWorkOrderUtilitiesManagementFields,
  EMobileWorkOrderUtilitiesManagementProcessTypes,
  ETICKET_SETTING_FIELDS,
  EWorkOrderDetailsFields,
  MobileStatuses,
  type RecordOf,
  TimeConfirmationField,
  UserSelectionTypes,
  ValidationSeverity,
} from '~/schema';
import type { Records } from '../cloud';
import { NORTH, SOUTH } from './people';
import { METER_REPLACEMENT, orderTypes } from './types';
import { text } from './words';

/**
 * Both branches. The same array object goes into several records, so changing it in place would
 * change all of them.
 */
export const Organizations = [NORTH, SOUTH];
/**
 * Spread this where a record needs further flags, and assign it directly where visibility is
 * enough. Directly assigned places share one object, so give a place its own copy before changing
 * it there.
 */
export const on = { IsVisible: true };
/**
 * Fields with these flags can be filled in but may stay empty.
 */
export const editable = { IsVisible: true, IsEditable: true, IsMandatory: false };
/**
 * The empty `MandatoryForStatuses` means that no status demands an entry. Records that spread this
 * add their own flags after it, as `Classifications` does with `IsEditable`.
 */
const optional = { IsVisible: true, IsMandatory: false, MandatoryForStatuses: [] };

/** The statuses that can follow each status. */
const steps: { [Status in MobileStatuses]?: MobileStatuses[] } = {
  OPEN: ['TRAVEL_TO', 'PREPARATION', 'IN_PROGRESS'],
  TRAVEL_TO: ['IN_PROGRESS'],
  PREPARATION: ['TRAVEL_TO', 'IN_PROGRESS'],
  IN_PROGRESS: ['PARTLY_FINISHED', 'FINISHED', 'TRAVEL_BACK', 'POSTPROCESSING'],
  PAUSED: ['TRAVEL_TO', 'IN_PROGRESS'],
  TRAVEL_BACK: ['POSTPROCESSING', 'PARTLY_FINISHED', 'FINISHED'],
  POSTPROCESSING: ['PARTLY_FINISHED', 'FINISHED'],
  PARTLY_FINISHED: ['TRAVEL_TO', 'IN_PROGRESS', 'FINISHED'],
};

const { TIME_FIELD_RANGE, TIME_FIELD_NUMBER, TIME_FIELD_CHECKBOX } = TimeConfirmationField;
/**
 * How the time of each activity is entered. `TimeConfirmation.Types` turns each pair into a
 * record, so `DRIVEN_TO` becomes a type with the number format and `HasText: true`. The activity
 * types in types.ts carry the same formats for these keys, so change both together.
 */
const captured = {
  [ActivityTypes.WORK]: TIME_FIELD_RANGE,
  [ActivityTypes.TRAVEL_TO]: TIME_FIELD_RANGE,
  [ActivityTypes.DRIVEN_TO]: TIME_FIELD_NUMBER,
  [ActivityTypes.PAUSED]: TIME_FIELD_RANGE,
  [ActivityTypes.OVER_NIGHT]: TIME_FIELD_CHECKBOX,
  [ActivityTypes.PREPARATION]: TIME_FIELD_RANGE,
  [ActivityTypes.TRAVEL_BACK]: TIME_FIELD_RANGE,
  [ActivityTypes.POSTPROCESSING]: TIME_FIELD_RANGE,
};

/** Settings for most order types. A feature's own order type can have a copy with its changes. */
export const orderSettings: RecordOf<'WorkOrderSettings'> = {
  WorkOrderSettingsId: 'STANDARD',
  Title: 'Repair, maintenance and service calls',
  Organizations,
  RelevantOrderTypes: orderTypes,
  StatusFlow: Object.entries(steps).map(([StatusKey, next]) => ({
    StatusKey,
    ...on,
    Fields: next.map(StatusKey => ({ StatusKey, ...on })),
  })),
  WorkOrderDetails: {
    ...on,
    IsEditable: true,
    Fields: Object.values(EWorkOrderDetailsFields).map(Key => ({ Key, ...on })),
  },
  WorkOrderTask: { ...on, HasTaskCreation: true },
  WorkOrderCreation: on,
  Asset: {
    ...on,
    IsAsset: true,
    IsAssetList: true,
    IsAssetListCheckEnabled: true,
    Address: editable,
    AssetHistory: on,
    Classifications: { ...optional, IsEditable: true },
    Description: editable,
    Details: {
      ...on,
      Fields: Object.values(AssetDetailsFields).map(Key => ({ Key, ...on, IsEditable: true, StatusKey: '' })),
    },
    Documents: on,
    ManufacturerDetails: { ...on, IsEditable: true },
    MeasuringDocument: { ...optional, HasTicketCreation: true },
  },
  Checklist: { ...on, TicketDetails: [{ Key: ValidationSeverity.NOK, HasTicketCreation: true }] },
  Comment: { ...optional, Types: ['NOTE', 'CUSTOMER'] },
  Contact: on,
  Documents: on,
  Image: optional,
  FollowUpTask: { ...on, Types: ['ORDER-PART', 'OFFER', 'COME-AGAIN'] },
  Product: { ...optional, ComponentExchange: on, ProductForms: ['SPECIAL-PART'] },
  Ticket: optional,
  TicketCreation: on,
  TimeConfirmation: {
    ...on,
    IsEditable: true,
    IsMandatory: true,
    MandatoryForStatuses: [MobileStatuses.FINISHED],
    Types: Object.entries(captured).map(([Key, Type]) => ({ Key, Type, HasText: true })),
    UserSelectionType: UserSelectionTypes.WOSA_CONTEXT,
    ExtensionFields: [{ Key: 'TimeConfirmation~ExtensionFieldOne', ...on, IsMandatory: false }],
  },
  CaptureTools: on,
  TemplateText: { ...on, TemplateTextIds: ['WAITED'] },
  ServiceReport: on,
  DailyServiceReport: on,
  ExtensionField: {
    'WorkOrder~ExtensionFieldOne': { ...on, IsEditable: true },
    'WorkOrder~ExtensionFieldTwo': { ...on, IsEditable: false },
  },
};

/**
 * Starts from the standard settings and replaces what differs, so the spread has to come first.
 * Spreading is shallow: `Asset` is rebuilt from `orderSettings.Asset`, because a bare `{
 * IsAssetListCheckEnabled: false }` would drop the address, details and all other asset settings.
 * `METER_REPLACEMENT` is not in `orderTypes`, so no order type is claimed by both records.
 */
export const meterSettings: RecordOf<'WorkOrderSettings'> = {
  ...orderSettings,
  Asset: { ...orderSettings.Asset, IsAssetListCheckEnabled: false },
  WorkOrderSettingsId: 'METERS',
  Title: 'Meter replacement',
  RelevantOrderTypes: [METER_REPLACEMENT],
  UtilitiesManagement: {
    ...on,
    UtilitiesManagementProcessType: EMobileWorkOrderUtilitiesManagementProcessTypes.REPLACEMENT,
    Fields: [{ Key: EMobileWorkOrderUtilitiesManagementFields.IMAGE_CAPTURE, IsVisible: false }],
  },
};

/**
 * Typed as plain strings so that `includes` accepts any field key. Add a key here to make it
 * mandatory in all three ticket forms.
 */
const mandatoryInTickets: string[] = [ETICKET_SETTING_FIELDS.DETAILS_TITLE];

/**
 * Builds one form per `Type`, which also serves as the record's id and so has to be unique. With
 * `VIEW` every field is visible but `IsEditable` is false; with `CREATE` and `EDIT` it is true.
 * `IsMandatory` depends on the key alone, not on the form.
 */
const ticketForm = (Type: 'CREATE' | 'EDIT' | 'VIEW'): RecordOf<'TicketSettings'> => ({
  TicketSettingsId: Type,
  Type,
  Organizations,
  TicketTypes: ['T1', 'T2'],
  IsCreation: true,
  IsFollowOn: true,
  Fields: Object.values(ETICKET_SETTING_FIELDS).map(Key => ({
    Key,
    ...on,
    IsEditable: Type !== 'VIEW',
    IsMandatory: mandatoryInTickets.includes(Key),
  })),
  ExtensionField: { 'Ticket~ExtensionFieldOne': on },
});

/**
 * The position in this list decides the place in the report: `BusinessPartner` gets
 * `OrderPosition` 1, `Asset` 3 and `Footer` 10. Inserting a name moves all later ones down by one.
 * The names become object keys in `report`, so a repeated name would leave a single section with
 * the later position.
 */
const reportSections = [
  'BusinessPartner',
  'Details',
  'Asset',
  'Product',
  'TimeConfirmation',
  'FollowUpTask',
  'MeasuringDocument',
  'Signature',
  'Emails',
  'Footer',
];

/** A report with these sections, in this order. */
const report = (ServiceReportSettingsId: string, sections: string[]): RecordOf<'ServiceReportSettings'> => ({
  ServiceReportSettingsId,
  Organizations: [],
  HasLogo: true,
  Sections: Object.fromEntries(sections.map((name, index) => [name, { ...on, OrderPosition: index + 1 }])),
  Colors: {
    HeadFootBackgroundColor: '#0D3B66',
    HeadFootTextColor: '#FFFFFF',
    SectionBackgroundColor: '#E8EEF4',
    SectionTextColor: '#0D3B66',
    TitleTextColor: '#0D3B66',
  },
  MessageSubject: { Descriptions: text('Your service report', 'Ihr Servicebericht') },
  MessageBody: {
    Descriptions: text(
      'Please find attached the report on our work.',
      'Anbei erhalten Sie den Bericht über unsere Arbeit.',
    ),
  },
});

/**
 * The records refer to each other and to types.ts by plain strings, which have to match exactly:
 * `Asset~ExtensionFieldOne`, for instance, is the id that `extension` builds there. In the
 * southern report `Organizations` follows the spread, since `report` returns an empty list that
 * would otherwise win. Its shorter section list is numbered afresh, so `TimeConfirmation` gets
 * position 1 there instead of 5.
 */
export const settings: Records = {
  MobileSettings: [
    {
      MobileSettingsId: 'EVERYWHERE',
      Organizations,
      PoolWorkOrders: on,
      Calendar: on,
      Map: on,
      AutoTimeConfirmationCreation: { ...on, IsEditable: true },
      Sorting: { IsSortingEnabled: true, SortingBy: 'PlannedStartDate', SortingOrder: 'asc' },
      Filtering: { IsFilteringEnabled: false, Filters: [] },
      WorkOrders: { Fields: [{ Key: 'ASSET_LOCATION', ...on }] },
      WorkOrderAttachment: { HasBlobStorage: true },
      AssetAttachment: { HasBlobStorage: false },
      TicketAttachment: { HasBlobStorage: false },
      ExternalCatalog: { IsVisible: true },
      ExtensionFieldsManagment: {
        IsProductConfirmationExtensionsManaged: true,
        EnabledExtensionFieldsList: [
          {
            TargetBusObject: 'ProductConfirmation',
            ExtensionFieldName: 'ExtensionFieldOne',
            IsEnabled: true,
            IsRequired: false,
          },
        ],
      },
    },
  ],
  WorkOrderSettings: [orderSettings, meterSettings],
  TicketSettings: [ticketForm('CREATE'), ticketForm('EDIT'), ticketForm('VIEW')],
  ServiceReportSettings: [
    report('DEFAULT', reportSections),
    {
      // The customers of the southern branch sign nothing, and get the times first.
      ...report('SOUTH', ['TimeConfirmation', 'Details', 'BusinessPartner', 'Product', 'Emails', 'Footer']),
      Organizations: [SOUTH],
    },
  ],
  MobileAssetConfiguration: [
    {
      AssetConfigurationId: 'ALL',
      Title: 'All assets',
      IsGlobalConfiguration: true,
      AssetTypeId: EAssetType.ASSET,
      AssetCategoryIds: [],
      Fields: [...Object.values(AssetDetailsFields), 'Asset~ExtensionFieldOne'].map(Key => ({
        Key,
        ...editable,
      })),
      AssetCardLayout: [{ Key: 'Asset~ExtensionFieldOne', IsActive: true, SortingOrder: 1 }],
    },
  ],
  IntegrationSettings: ['ProductConfirmation', 'CheckListData', 'TimeConfirmation'].map(
    IntegrationSettingsId => ({ IntegrationSettingsId, Trigger: 'IMMEDIATE' }),
  ),
  GlobalSettings: [
    {
      GlobalSettingsId: 'GLOBAL_SETTING',
      AssessmentType: AssessmentType.TASK_LEVEL,
      IsTcApprovalEnabled: true,
      IdentityProviders: [],
    },
  ],
};
