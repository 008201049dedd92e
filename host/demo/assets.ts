/*
 * Builds the demo's assets as trees of parts and flattens them once, when the module loads, into
 * the list behind both the exported records and the lookup functions. The trees hold only what
 * differs from part to part. A recursive walk then adds the address, customer and organisation of
 * the site, and links each part to the one above it. Meters in the store take the same walk
 * without a site. Other records, such as texts and measuring points, refer to the assets by id, so
 * an id changed in a tree has to change there too.
 */
import { EAssetType, type RecordOf } from '~/schema';
import type { Records } from '../cloud';
import { contactOf, type SiteId, sites } from './customers';
import { NORTH, SOUTH } from './people';
import { at, text } from './words';

/**
 * No field is required, since an empty object passes as an Asset below. Code that reads an id or a
 * title from one therefore has to allow for undefined.
 */
type Asset = RecordOf<'Asset'>;

/**
 * A node of a tree before it is flattened. Its children stay outside the asset, because in the
 * finished list the link points upwards, through SuperiorAssetId.
 */
interface Part {
  asset: Asset;
  /**
   * The German title. It isn't a field of the asset, whose Title is English, and ends up only in
   * AssetTexts.
   */
  german: string;
  parts: Part[];
}

/**
 * Rooms carry no status, unlike devices. The same function also makes the node at the top of each
 * site.
 */
const room = (AssetId: string, Title: string, german: string, parts: Part[]): Part => ({
  asset: { AssetId, Title, Type: EAssetType.LOCATION, AssetCategoryId: 'BUILDING' },
  german,
  parts,
});

/**
 * The values in "more" are spread last and so win over the defaults: TH-PUMP-3 becomes LIMITED
 * while it keeps the set EQUIPMENT. Whoever passes a status from another set must pass its
 * StatusSetId as well, as the spare meters do with DEVICE and I0184.
 */
const device = (
  AssetId: string,
  Title: string,
  german: string,
  AssetCategoryId: string,
  more: Asset = {},
  parts: Part[] = [],
): Part => ({
  asset: {
    AssetId,
    Title,
    Type: EAssetType.ASSET,
    AssetCategoryId,
    StatusSetId: 'EQUIPMENT',
    AssetStatusId: 'RUNNING',
    ...more,
  },
  german,
  parts,
});

/**
 * Has to stand before the buildings, which use the list as the parts of WW-FILTER while the module
 * loads.
 */
const filterModules = Array.from({ length: 60 }, (_, index) => {
  // Two digits, so index 6 gives "07" and the id WW-MODULE-07. The asset round and the backlog
  // build or name ids of this form, so the padding and the count of 60 must stay in step with
  // them.
  const number = String(index + 1).padStart(2, '0');
  return device(`WW-MODULE-${number}`, `Filter module ${number}`, `Filtermodul ${number}`, 'PUMP');
});

/**
 * The type asks for an entry for each SiteId, so a new site doesn't compile until it has a list
 * here. Address, customer and organisation are left out on purpose of the walk: place hands them
 * down from the site.
 */
const buildings: Record<SiteId, Part[]> = {
  'TOWN-HALL': [
    room('TH-BOILER-ROOM', 'Boiler room', 'Heizungskeller', [
      device(
        'TH-PUMP-3',
        'Circulation pump 3',
        'Umwälzpumpe 3',
        'PUMP',
        {
          AssetStatusId: 'LIMITED',
          ProductId: 'PUMP-32',
          SerialNumber: 'CP32-88120',
          Description: 'Feeds the radiators of the east wing.',
          ExtensionFieldOne: ['Key 14, at the porter'],
          CheckListIds: ['PUMP-CHECK'],
          ManufacturerDetails: {
            Name: 'Norrflow',
            Model: 'CP 32',
            PartId: 'CP32-A',
            SerialId: '88120',
            Country: 'SE',
            ConstructionYear: 2019,
            ConstructionMonth: 4,
          },
          Warranties: [{ Type: 'VENDOR', StartDate: at(-700), EndDate: at(395) }],
        },
        [
          device('TH-MOTOR-3', 'Motor of pump 3', 'Motor der Pumpe 3', 'PUMP', {
            ProductId: 'MOTOR-075',
            ExchangeType: 'MOTOR',
            SerialNumber: 'M-40071',
          }),
        ],
      ),
      device('TH-BOILER', 'Gas boiler', 'Gaskessel', 'HEATING', { SerialNumber: 'GB-2210' }),
    ]),
  ],
  HOTEL: [
    room('HO-PLANT', 'Plant room', 'Technikraum', [
      device('HO-HEAT-PUMP', 'Heat pump', 'Wärmepumpe', 'HEATING', {
        SerialNumber: 'HP-7731',
        Description: 'The outdoor unit stands behind the kitchen.',
      }),
      device('HO-TANK', 'Hot-water tank', 'Warmwasserspeicher', 'HEATING', { SerialNumber: 'WT-800-3' }),
      device('HO-METER', 'Water meter', 'Wasserzähler', 'METER', meter('WM-31007', 4183)),
      device(
        'HO-METER-2',
        'Water meter of the garden',
        'Gartenwasserzähler',
        'METER',
        meter('WM-31008', 77, 'Under the lid in the lawn.'),
      ),
    ]),
  ],
  SCHOOL: [
    room('SC-ROOF', 'Roof', 'Dach', [
      device('SC-VENT-1', 'Ventilation unit 1', 'Lüftungsgerät 1', 'VENTILATION', {
        SmartFormIds: ['FILTER-FORM'],
        Description: 'Supplies the classrooms of the ground floor.',
        ManufacturerDetails: { Name: 'Luftwerk', Model: 'LW 1800', Country: 'DE', ConstructionYear: 2016 },
      }),
      device('SC-VENT-2', 'Ventilation unit 2', 'Lüftungsgerät 2', 'VENTILATION'),
      device('SC-VENT-3', 'Ventilation unit 3', 'Lüftungsgerät 3', 'VENTILATION', { AssetStatusId: 'OFF' }),
    ]),
  ],
  WATERWORKS: [
    room('WW-HALL', 'Pump hall', 'Pumpenhalle', [
      device(
        'WW-PUMP-1',
        'Well pump 1',
        'Brunnenpumpe 1',
        'PUMP',
        { SerialNumber: 'WP-1180', CatalogProfileId: 'PUMP' },
        [
          device('WW-MOTOR-1', 'Motor of well pump 1', 'Motor der Brunnenpumpe 1', 'PUMP', {
            ProductId: 'MOTOR-075',
            ExchangeType: 'MOTOR',
            SerialNumber: 'M-40112',
          }),
        ],
      ),
      device('WW-PUMP-2', 'Well pump 2', 'Brunnenpumpe 2', 'PUMP', { SerialNumber: 'WP-1181' }),
      device('WW-FILTER', 'Membrane filter', 'Membranfilter', 'PUMP', {}, filterModules),
    ]),
  ],
  CLINIC: [
    room('CL-COOLING', 'Cooling plant', 'Kälteanlage', [
      device('CL-CHILLER', 'Chiller of the operating wing', 'Kaltwassersatz OP-Trakt', 'VENTILATION', {
        SerialNumber: 'CH-9002',
      }),
    ]),
  ],
};

/** Meters in the store, ready to be installed. */
const spareMeters = Array.from({ length: 120 }, (_, index) => {
  // The sum is made before the text, so the ids run from WM-40011 to WM-40130. The serial number
  // serves as the asset's id too, which the meters in the buildings don't do.
  const serial = `WM-${40011 + index}`;
  // A last reading of 0 also sets both limits of the register to 0.
  const made = meter(serial, 0);
  // The fallback is there for the type, in which Registers may be absent; meter itself returns
  // exactly one register.
  const [register] = made.Registers ?? [];
  // Some also measure what flows back, and some belong to another division.
  const back = index % 10 === 9 && { ...register, RegisterNumber: '002', Code: '1-1:2.8.0' };
  // The values of the store replace both those of meter and the defaults of device. The two
  // special cases are independent: index 9 (WM-40020) gets a second register, index 7 (WM-40018)
  // gets division E, and index 39 (WM-40050) gets both. The hints are emptied because they
  // describe the way to an installed meter, while the other values under Metering are kept.
  return device(serial, 'Water meter', 'Wasserzähler', 'METER', {
    ...made,
    Registers: [...(made.Registers ?? []), ...(back ? [back] : [])],
    Metering: { ...made.Metering, Hints: [], Division: { DivisionId: index % 8 === 7 ? 'E' : 'G' } },
    StatusSetId: 'DEVICE',
    AssetStatusId: 'I0184',
    StorageLocationId: 'MAIN-NORTH',
  });
});

/**
 * Has to remain a function declaration: buildings and spareMeters call it further up while the
 * module loads, when a const at this place would not be set yet.
 */
function meter(SerialNumber: string, LastReadingResult: number, Text = 'Behind the grey panel.'): Asset {
  // Both limits follow from the last reading. With 4183 they are 4184 and 5083, so the next
  // reading has to exceed the last one. With 0 the && stops at once and both limits are 0 instead
  // of 1 and 900.
  return {
    SerialNumber,
    ProductId: 'METER-Q4',
    Location: 'Cellar',
    Metering: {
      Division: { DivisionId: 'G' },
      Level: '-1',
      Room: 'Plant room',
      Hints: [{ HintId: `${SerialNumber}-1`, Type: 'ACCESS', Text }],
    },
    Registers: [
      {
        RegisterNumber: '001',
        Code: '1-1:1.8.0',
        RegisterType: 'Consumption',
        UOM: 'm³',
        PreDecimal: 6,
        PostDecimal: 1,
        LowerLimit: LastReadingResult && LastReadingResult + 1,
        UpperLimit: LastReadingResult && LastReadingResult + 900,
        LastReadingResult,
        LastReadingUOM: 'm³',
        LastReadingDate: at(-358),
        PlannedReadingDate: at(7),
      },
    ],
  };
}

/** Turns a tree of parts into a list of assets. Each part also gets the values of its site. */
function place(part: Part, given: Asset): { asset: Asset; german: string }[] {
  // The defaults satisfy the optional types. For a part without a serial number they also keep the
  // word "undefined" out of the MobileIndex.
  const { AssetId = '', Title, SerialNumber = '' } = part.asset;
  // A part's own values win over the given ones, but ExternalId and MobileIndex are always derived
  // here. TH-PUMP-3 gets the index "Circulation pump 3 CP32-88120".
  const asset = { ...given, ...part.asset, ExternalId: AssetId, MobileIndex: `${Title} ${SerialNumber}` };
  // A part comes before its own parts. They receive the given values and not the finished asset,
  // so a serial number or status never passes from a pump to its motor. SuperiorAssetId is
  // overwritten at each level: TH-MOTOR-3 points to TH-PUMP-3, which points to TH-BOILER-ROOM. The
  // top node has none.
  return [
    { asset, german: part.german },
    ...part.parts.flatMap(inner => place(inner, { ...given, SuperiorAssetId: AssetId })),
  ];
}

/**
 * Each site becomes a node of its own above its rooms, for example HOTEL-SITE, with the same name
 * in both languages. Spare meters get an organisation but no address or customer.
 */
const placed = [
  ...sites.flatMap(({ id, name }) =>
    place(room(`${id}-SITE`, name, name, buildings[id]), {
      AddressId: id,
      BusinessPartnerId: id,
      BusinessPartnerContactId: contactOf(id),
      Organizations: [id === 'CLINIC' ? SOUTH : NORTH],
    }),
  ),
  ...spareMeters.flatMap(meter => place(meter, { Organizations: [NORTH] })),
];

/** The asset with this id, with its site and its customer. */
export function assetOf(id: string): Asset {
  // Compares ids exactly and takes the first match, so of two assets with the same id the second
  // one could not be found.
  const found = placed.find(({ asset }) => asset.AssetId === id);
  // A mistyped id in the demo data thus fails with its name instead of passing on undefined.
  if (!found) throw new Error(`There is no asset ${id}.`);
  // This is the same object that the exported records hold, not a copy. A caller that changes it
  // changes the record as well.
  return found.asset;
}

/** The organisation that looks after an asset. */
export const branchOf = (asset: string) => assetOf(asset).Organizations?.[0];

/**
 * ObjectId must be the id of an asset, since ObjectType is fixed. The unit may be empty, as for
 * the noise, which is judged by a code from a catalog.
 */
const point = (
  MeasuringDefinitionId: string,
  ObjectId: string,
  Description: string,
  MeasuringUnit: string,
  more: RecordOf<'MeasuringDefinition'>,
): RecordOf<'MeasuringDefinition'> => ({
  MeasuringDefinitionId,
  ObjectId,
  ObjectType: 'Asset',
  Description,
  MeasuringUnit,
  ...more,
});

/**
 * Both bounds belong to the range. The flags make a bound of 0 explicit, as for the play of the
 * shaft, where 0 to 0.2 mm is allowed.
 */
const limits = (LowerLimit: number, UpperLimit: number) => ({
  HasLowerLimit: true,
  LowerLimit,
  IsLowerLimitIncluded: true,
  HasUpperLimit: true,
  UpperLimit,
  IsUpperLimitIncluded: true,
});

/**
 * The defaults describe an editable attribute with one free value. Since "more" comes last, a
 * caller can turn each of them round, as the classifications do for filters and the motor class.
 */
export const attribute = (
  AssetAttributeId: string,
  english: string,
  german: string,
  more: RecordOf<'AssetAttribute'>,
): RecordOf<'AssetAttribute'> => ({
  AssetAttributeId,
  Descriptions: text(english, german),
  IsEditable: true,
  IsMultiValue: false,
  PossibleValues: [],
  ...more,
});

/**
 * The asset list and its texts come from the same walk, so they can't drift apart. Each asset gets
 * one text per language with an id such as TH-PUMP-3~ and the language. Definitions of attributes,
 * their groups and the values in AssetModelData are tied together by id alone: a value for HEAD
 * needs the attribute HEAD and a group that lists it.
 */
export const assets: Records = {
  Asset: placed.map(({ asset }) => asset),
  AssetTexts: placed.flatMap(({ asset: { AssetId, Title = '' }, german }) =>
    text(Title, german).map(({ Language, Text }) => ({
      AssetTextId: `${AssetId}~${Language}`,
      AssetId,
      Language,
      Title: Text,
    })),
  ),
  AssetCategory: [
    { AssetCategoryId: 'BUILDING', Title: 'Buildings and rooms' },
    { AssetCategoryId: 'PUMP', Title: 'Pumps' },
    { AssetCategoryId: 'HEATING', Title: 'Heating' },
    { AssetCategoryId: 'VENTILATION', Title: 'Ventilation and cooling' },
    { AssetCategoryId: 'METER', Title: 'Meters' },
  ],
  StatusSet: [
    {
      StatusSetId: 'EQUIPMENT',
      Title: 'Equipment',
      Statuses: [
        { StatusId: 'RUNNING', Descriptions: text('Running', 'In Betrieb') },
        { StatusId: 'LIMITED', Descriptions: text('Running with limits', 'Eingeschränkt') },
        { StatusId: 'OFF', Descriptions: text('Switched off', 'Abgeschaltet') },
      ],
    },
    {
      StatusSetId: 'DEVICE',
      Title: 'Devices',
      Statuses: [
        { StatusId: 'I0184', Descriptions: text('In the store', 'Im Lager') },
        { StatusId: 'I0100', Descriptions: text('Installed', 'Eingebaut') },
      ],
    },
  ],
  MeasuringDefinition: [
    point('TH-PUMP-3-BAR', 'TH-PUMP-3', 'Pressure', 'bar', {
      ...limits(1.5, 3),
      PriorMeasurements: [
        { CapturedValue: '1.9', Date: at(-30), Unit: 'bar' },
        { CapturedValue: '2.2', Date: at(-210), Unit: 'bar' },
      ],
    }),
    point('TH-PUMP-3-HOURS', 'TH-PUMP-3', 'Hours run', 'h', {
      IsCounter: true,
      PriorMeasurements: [{ CapturedValue: '31250', Date: at(-30), Unit: 'h' }],
    }),
    point('TH-PUMP-3-NOISE', 'TH-PUMP-3', 'Noise', '', { CatalogId: 'CONDITION', CodeGroupId: 'NOISE' }),
    point('WW-PUMP-1-PLAY', 'WW-PUMP-1', 'Play of the shaft', 'mm', limits(0, 0.2)),
    point('HO-HEAT-PUMP-FLOW', 'HO-HEAT-PUMP', 'Flow temperature', '°C', limits(30, 55)),
  ],
  AssetAttributeGroup: [
    {
      AssetAttributeGroupId: 'HYDRAULICS',
      Descriptions: text('Hydraulics', 'Hydraulik'),
      AssetAttributes: ['HEAD', 'MEDIUM'],
    },
  ],
  AssetAttribute: [
    attribute('HEAD', 'Head', 'Förderhöhe', { Type: 'NUMBER', Unit: 'm' }),
    attribute('MEDIUM', 'Medium', 'Medium', {
      Type: 'STRING',
      PossibleValues: [
        { Value: 'WATER', Descriptions: text('Water', 'Wasser') },
        { Value: 'GLYCOL', Descriptions: text('Water and glycol', 'Wasser-Glykol') },
      ],
    }),
  ],
  AssetModelData: [
    {
      AssetModelDataId: 'TH-PUMP-3',
      AssetId: 'TH-PUMP-3',
      AssetAttributeGroups: [
        {
          AssetAttributeGroupId: 'HYDRAULICS',
          AssetAttributes: [
            { AssetAttributeId: 'HEAD', Values: ['6'] },
            { AssetAttributeId: 'MEDIUM', Values: ['WATER'] },
          ],
        },
      ],
    },
  ],
  HintsType: text('Access', 'Zugang').map(({ Language, Text }) => ({
    HintsTypeId: `ACCESS~${Language}`,
    Type: 'ACCESS',
    Language,
    Text,
  })),
  ReadingNote: text('Display is dark', 'Anzeige ist dunkel').map(({ Language, Text }) => ({
    ReadingNoteId: `DARK~${Language}`,
    Language,
    Text,
    IsDeviceReplacement: 1,
  })),
  GISLink: [{ GISLinkId: 'GIS_LINK', URL: 'https://maps.example/asset/{ID}' }],
};
