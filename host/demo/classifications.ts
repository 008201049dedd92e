/*
 * Adds classifications to the ventilation units of the school and an order type on which filling
 * them in is mandatory. The code of that order type ties together the type itself, its settings
 * and the order at the end. The settings start from the general ones and replace single values;
 * nested objects are spread again at each level, since a spread is shallow and would otherwise
 * drop their other values. Groups, attributes and values are joined by id, and the units must
 * exist among the assets.
 */
import { AssetDetailsFields, EAssetType, type RecordOf } from '~/schema';
import type { Records } from '../cloud';
import { attribute } from './assets';
import { ordersOf, planned } from './jobs';
import { LENA } from './people';
import { orderSettings } from './settings';
import { at, text, Urgency } from './words';

/** The type of orders on which the assets have to be classified. */
const SURVEY = 'PM07';

/**
 * Gives all the keys the same rights: visible, not mandatory, and editable or not as a whole. A
 * mix of both within one category would need two calls with their lists joined.
 */
const fields = (keys: string[], IsEditable: boolean) =>
  keys.map(Key => ({ Key, IsVisible: true, IsEditable, IsMandatory: false }));

/**
 * They differ in how much is recorded: the first unit has both groups, the second only the air
 * flow, and the third no model data at all.
 */
const units = ['SC-VENT-1', 'SC-VENT-2', 'SC-VENT-3'];

/**
 * Values are lists of strings, even for a number or a single value. Filters must be among the
 * possible values of AIR.FILTERS, which takes several: airFlow('COARSE', 'FINE') stores both.
 * ROOMS belongs to the group too, but gets no value here.
 */
const airFlow = (...filters: string[]) => ({
  AssetAttributeGroupId: 'AIR-FLOW',
  AssetAttributes: [
    { AssetAttributeId: 'AIR.VOLUME', Values: ['1800.0'] },
    { AssetAttributeId: 'AIR.FILTERS', Values: filters },
  ],
});

/**
 * The type picks one element out of a list that may be absent, hence NonNullable before the index.
 * The date is turned into a string because attribute values are text whatever their Type.
 */
const drive: NonNullable<RecordOf<'AssetModelData'>['AssetAttributeGroups']>[number] = {
  AssetAttributeGroupId: 'DRIVE',
  AssetAttributes: [
    { AssetAttributeId: 'BELT-CHANGED', Values: [String(at(-400))] },
    { AssetAttributeId: 'MOTOR-CLASS', Values: ['IE3'] },
  ],
};

/** How assets are classified, and which of their fields the app shows and lets technicians edit. */
export const classifications: Records = {
  AssetAttributeGroup: [
    {
      AssetAttributeGroupId: 'AIR-FLOW',
      Descriptions: text('Air flow', 'Luftführung'),
      AssetAttributes: ['AIR.VOLUME', 'AIR.FILTERS', 'ROOMS'],
    },
    {
      AssetAttributeGroupId: 'DRIVE',
      Descriptions: text('Drive', 'Antrieb'),
      AssetAttributes: ['BELT-CHANGED', 'MOTOR-CLASS'],
    },
  ],
  AssetAttribute: [
    attribute('AIR.VOLUME', 'Air volume', 'Luftmenge', { Type: 'NUMBER', Unit: 'm³/h' }),
    attribute('AIR.FILTERS', 'Filters', 'Filter', {
      Type: 'STRING',
      IsMultiValue: true,
      PossibleValues: [
        { Value: 'COARSE', Descriptions: text('Coarse filter', 'Grobfilter') },
        { Value: 'FINE', Descriptions: text('Fine filter', 'Feinfilter') },
        { Value: 'CARBON', Descriptions: text('Carbon filter', 'Aktivkohlefilter') },
      ],
    }),
    attribute('ROOMS', 'Rooms', 'Räume', { Type: 'STRING', IsMultiValue: true }),
    attribute('BELT-CHANGED', 'Belt changed', 'Riemen gewechselt', { Type: 'DATE' }),
    attribute('MOTOR-CLASS', 'Motor class', 'Motorklasse', { Type: 'STRING', IsEditable: false }),
  ],
  AssetModelData: [
    { AssetModelDataId: 'SC-VENT-1', AssetId: 'SC-VENT-1', AssetAttributeGroups: [airFlow('COARSE'), drive] },
    {
      AssetModelDataId: 'SC-VENT-2',
      AssetId: 'SC-VENT-2',
      AssetAttributeGroups: [airFlow('COARSE', 'FINE')],
    },
  ],
  MobileAssetConfiguration: [
    {
      AssetConfigurationId: 'METERS',
      Title: 'Meters belong to the utility: nothing can be edited',
      AssetTypeId: EAssetType.ASSET,
      AssetCategoryIds: ['METER'],
      Fields: fields(Object.values(AssetDetailsFields), false),
    },
    {
      AssetConfigurationId: 'ROOMS',
      Title: 'Buildings and rooms',
      AssetTypeId: EAssetType.LOCATION,
      AssetCategoryIds: ['BUILDING'],
      Fields: fields([AssetDetailsFields.Asset_Description, AssetDetailsFields.Asset_Address], true),
    },
  ],
  OrderType: [
    {
      OrderType: SURVEY,
      Descriptions: text('Survey', 'Bestandsaufnahme'),
      Priorities: [Urgency.NORMAL],
      WorkTypes: ['INSPECTION'],
    },
  ],
  WorkOrderSettings: [
    {
      ...orderSettings,
      WorkOrderSettingsId: 'SURVEY',
      Title: 'Survey',
      RelevantOrderTypes: [SURVEY],
      Asset: {
        ...orderSettings.Asset,
        IsAssetListCheckEnabled: false,
        Classifications: { ...orderSettings.Asset?.Classifications, IsMandatory: true },
      },
      ServiceReport: { IsVisible: false },
      DailyServiceReport: { IsVisible: false },
    },
  ],
};

/**
 * The main asset is listed again among the units, so all three can be worked through in one list.
 * The order number in AssetListId keeps the entries apart from those of other orders for the same
 * unit: 6400-SC-VENT-2 here, SC-VENT-2 in the heating service.
 */
export const surveys = ordersOf([
  {
    number: 6400,
    title: 'Survey of the ventilation on the roof',
    description: 'The office needs the filters and the air volume of each unit for next year’s contract.',
    asset: 'SC-VENT-1',
    type: SURVEY,
    workType: 'INSPECTION',
    tasks: ['Record what is installed'],
    parts: [{ user: LENA, ...planned(3, '13:00', '15:00') }],
    more: { AssetList: units.map(AssetId => ({ AssetListId: `6400-${AssetId}`, AssetId })) },
  },
]);
