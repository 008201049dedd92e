/*
 * Supplies the lists of types that the other records refer to by id: order types, priorities,
 * statuses, activities, extension fields, ticket categories and damage catalogs. Small builders
 * each turn an id, an English and a German name and a few details into one record, and `types`
 * collects the results. They all pass the names through `text`, which adds the entries for the
 * other languages. The references are plain strings in most places, so an id has to be changed
 * wherever it is used.
 */
import {
  ActivityTypes,
  type ExtensionFieldIdEnum,
  ExtensionFieldType,
  MobileStatuses,
  type RecordOf,
  type TicketStatusCategoryType,
  TimeConfirmationField,
} from '~/schema';
import type { Records } from '../cloud';
import { text, Urgency } from './words';

/** This order type has settings of its own. All other types share theirs. */
export const METER_REPLACEMENT = 'ME01';
/**
 * The order types that share the standard settings in settings.ts. A new type has to be listed
 * here or in a settings record of its own, or no settings record will name it.
 */
export const orderTypes = ['PM01', 'PM02', 'PM03'];

/**
 * Every order type offers all priorities, in the order in which `Urgency` lists them: '1', '2',
 * '3', '4'. The strings in `WorkTypes` have to match a `WorkTypeId` in `types`, as `REPAIR` does.
 */
export const orderType = (
  OrderType: string,
  english: string,
  german: string,
  WorkTypes: string[],
): RecordOf<'OrderType'> => ({
  OrderType,
  Descriptions: text(english, german),
  Priorities: Object.values(Urgency),
  WorkTypes,
});

/**
 * The id fills both `PriorityId` and `Priority`. It comes from `Urgency`, where '1' is the most
 * urgent, so the ids also carry the sort order.
 */
const priority = (
  PriorityId: string,
  english: string,
  german: string,
  Color: string,
): RecordOf<'Priority'> => ({
  PriorityId,
  Priority: PriorityId,
  Descriptions: text(english, german),
  Color,
});

/**
 * The id is typed as `MobileStatuses`, so the compiler rejects a misspelt one. A record here gives
 * a status its name and colour but allows no step to or from it; the steps are listed in
 * settings.ts.
 */
const status = (
  StatusTypeId: MobileStatuses,
  english: string,
  german: string,
  Color: string,
): RecordOf<'StatusType'> => ({ StatusTypeId, Descriptions: text(english, german), Color });

/**
 * `ActivityTypeDetails` needs the names under `Title`, so the entries of `text` are renamed from
 * `Text`. The collision check follows from the format: only a range has a start and an end that
 * can overlap with another entry. `more` is spread last and can replace any default. `TOOL-HOURS`,
 * for example, passes the dropdown format and `Unit: 'H'`, and so ends up with hours instead of
 * minutes and no collision check.
 */
const activity = (
  ActivityTypeId: string,
  english: string,
  german: string,
  Format: TimeConfirmationField,
  more: RecordOf<'ActivityType'> = {},
): RecordOf<'ActivityType'> => ({
  ActivityTypeId,
  ActivityTypeDetails: text(english, german).map(({ Language, Text }) => ({ Language, Title: Text })),
  Descriptions: text(english, german),
  Format,
  Unit: 'MIN',
  IsActive: true,
  IsGlobal: true,
  HasCollisionCheck: Format === TimeConfirmationField.TIME_FIELD_RANGE,
  ...more,
});

/**
 * The list of values decides the kind of field. `Contract` passes two values and becomes a single
 * selection with `HasValues` true; `Access` passes none and becomes a text field with an empty
 * list. The id joins object type and property, as in `WorkOrder~ExtensionFieldTwo`, and
 * settings.ts uses the same string as a key, so the two have to stay alike.
 */
const extension = (
  ObjectType: string,
  Property: ExtensionFieldIdEnum,
  english: string,
  german: string,
  values: [english: string, german: string][] = [],
): RecordOf<'ExtensionField'> => ({
  ExtensionFieldId: `${ObjectType}~${Property}`,
  ObjectType,
  Property,
  Title: text(english, german),
  Type: values.length ? ExtensionFieldType.SINGLE_SELECTION : ExtensionFieldType.TEXT,
  Values: values.map(([english, german]) => ({ Value: text(english, german) })),
  HasValues: values.length > 0,
  IsActive: true,
});

/**
 * The id is built as `Ticket~OPEN`, just as tickets.ts builds `StatusCategoryTypeId`. Change the
 * pattern in both places, or the statuses of the tickets will no longer find their category.
 */
const category = (
  StatusCategoryKey: TicketStatusCategoryType,
  SortingOrder: number,
  english: string,
  german: string,
  Color: string,
): RecordOf<'StatusCategoryType'> => ({
  StatusCategoryTypeId: `Ticket~${StatusCategoryKey}`,
  StatusCategoryKey,
  ObjectType: 'Ticket',
  SortingOrder,
  Descriptions: text(english, german),
  Color,
  IsActive: true,
});

const { TIME_FIELD_RANGE, TIME_FIELD_NUMBER, TIME_FIELD_CHECKBOX, TIME_FIELD_DROPDOWN } =
  TimeConfirmationField;

/**
 * Several lists depend on each other. A ticket type names a `CatalogProfileId`, the profile names
 * a `CatalogId` with its code groups, and the groups are defined in `Catalog` below; `Tasks` and
 * `Actions` both use the group `ACTION`. Ticket type `T2` offers just the two lower priorities, so
 * its tickets should keep to them. In `TemplateTexts` the title is German for `DE` and English for
 * every other language, in line with `text`.
 */
export const types: Records = {
  OrderType: [
    orderType('PM01', 'Repair', 'Reparatur', ['REPAIR', 'INSPECTION']),
    orderType('PM02', 'Maintenance', 'Wartung', ['MAINTENANCE', 'INSPECTION']),
    orderType('PM03', 'Service call', 'Serviceeinsatz', ['REPAIR', 'INSPECTION', 'ADVICE']),
    orderType(METER_REPLACEMENT, 'Meter replacement', 'Zählerwechsel', ['METER']),
  ],
  WorkType: [
    { WorkTypeId: 'REPAIR', Descriptions: text('Repair', 'Instandsetzung') },
    { WorkTypeId: 'MAINTENANCE', Descriptions: text('Maintenance', 'Wartung') },
    { WorkTypeId: 'INSPECTION', Descriptions: text('Inspection', 'Inspektion') },
    { WorkTypeId: 'ADVICE', Descriptions: text('Advice on site', 'Beratung vor Ort') },
    { WorkTypeId: 'METER', Descriptions: text('Meter replacement', 'Zählerwechsel') },
  ],
  Priority: [
    priority(Urgency.URGENT, 'Urgent', 'Dringend', '#C62828'),
    priority(Urgency.HIGH, 'High', 'Hoch', '#AD4600'),
    priority(Urgency.NORMAL, 'Normal', 'Normal', '#455A64'),
    priority(Urgency.LOW, 'Low', 'Niedrig', '#546E7A'),
  ],
  StatusType: [
    status('OPEN', 'Open', 'Offen', '#1565C0'),
    status('DISPATCHED', 'Dispatched', 'Zugewiesen', '#1565C0'),
    status('PLANNED', 'Planned', 'Geplant', '#546E7A'),
    status('TRAVEL_TO', 'On the way', 'Anfahrt', '#006978'),
    status('PREPARATION', 'Preparation', 'Vorbereitung', '#4527A0'),
    status('IN_PROGRESS', 'In work', 'In Arbeit', '#7B1FA2'),
    status('PAUSED', 'Paused', 'Pausiert', '#8F5F00'),
    status('TRAVEL_BACK', 'On the way back', 'Rückfahrt', '#006978'),
    status('POSTPROCESSING', 'Follow-up work', 'Nachbereitung', '#4527A0'),
    status('PARTLY_FINISHED', 'Partly finished', 'Teilweise erledigt', '#5F6A00'),
    status('FINISHED', 'Finished', 'Erledigt', '#2B7530'),
    status('REJECTED', 'Rejected', 'Abgelehnt', '#C62828'),
  ],
  ActivityType: [
    activity(ActivityTypes.WORK, 'Work', 'Arbeit', TIME_FIELD_RANGE),
    activity(ActivityTypes.TRAVEL_TO, 'Travel there', 'Anfahrt', TIME_FIELD_RANGE),
    activity(ActivityTypes.DRIVEN_TO, 'Distance there', 'Strecke hin', TIME_FIELD_NUMBER),
    activity(ActivityTypes.PAUSED, 'Break', 'Pause', TIME_FIELD_RANGE),
    activity(ActivityTypes.OVER_NIGHT, 'Overnight stay', 'Übernachtung', TIME_FIELD_CHECKBOX, {
      Unit: 'BOOLEAN',
    }),
    activity(ActivityTypes.PREPARATION, 'Preparation', 'Vorbereitung', TIME_FIELD_RANGE),
    activity(ActivityTypes.TRAVEL_BACK, 'Travel back', 'Rückfahrt', TIME_FIELD_RANGE),
    activity(ActivityTypes.DRIVEN_BACK, 'Distance back', 'Strecke zurück', TIME_FIELD_NUMBER),
    activity(ActivityTypes.POSTPROCESSING, 'Follow-up work', 'Nachbereitung', TIME_FIELD_RANGE),
    activity('TRAINING', 'Training', 'Schulung', TIME_FIELD_RANGE, { Type: 'CUSTOM', IsFutureEnabled: true }),
    activity('WORKSHOP', 'Work in the workshop', 'Werkstattarbeit', TIME_FIELD_RANGE, { Type: 'CUSTOM' }),
    activity('TOOL-HOURS', 'Use of a tool', 'Werkzeugeinsatz', TIME_FIELD_DROPDOWN, {
      Type: 'TOOL',
      Unit: 'H',
    }),
  ],
  CommentType: [
    { CommentTypeId: 'NOTE', Descriptions: text('Note', 'Notiz') },
    { CommentTypeId: 'CUSTOMER', Descriptions: text('For the customer', 'Für den Kunden') },
    { CommentTypeId: MobileStatuses.REJECTED, Descriptions: text('Rejection', 'Ablehnung') },
  ],
  FollowUpTaskType: [
    { FollowUpTaskTypeId: 'ORDER-PART', Descriptions: text('Order a part', 'Teil bestellen') },
    { FollowUpTaskTypeId: 'OFFER', Descriptions: text('Make an offer', 'Angebot erstellen') },
    { FollowUpTaskTypeId: 'COME-AGAIN', Descriptions: text('Come again', 'Erneuter Besuch') },
  ],
  TemplateTexts: [
    {
      TemplateTextId: 'WAITED',
      TemplateTexts: text('Waited for access to the room.', 'Auf Zugang zum Raum gewartet.').map(it => ({
        ...it,
        Title: it.Language === 'DE' ? 'Gewartet' : 'Waited',
      })),
    },
  ],
  ExtensionField: [
    extension('WorkOrder', 'ExtensionFieldOne', 'Access', 'Zugang'),
    extension('WorkOrder', 'ExtensionFieldTwo', 'Contract', 'Vertrag', [
      ['Full service', 'Vollwartung'],
      ['By effort', 'Nach Aufwand'],
    ]),
    extension('Asset', 'ExtensionFieldOne', 'Key', 'Schlüssel'),
    extension('Ticket', 'ExtensionFieldOne', 'Floor', 'Etage'),
    extension('TimeConfirmation', 'ExtensionFieldOne', 'Cost centre', 'Kostenstelle'),
    extension('ProductConfirmation', 'ExtensionFieldOne', 'Reason', 'Grund', [
      ['Wear', 'Verschleiß'],
      ['Damage', 'Beschädigung'],
    ]),
  ],
  UserEventType: [{ UserEventTypeId: 'MEETING', Title: text('Meeting', 'Besprechung'), Color: '#1565C0' }],

  StatusCategoryType: [
    category('OPEN', 1, 'Open', 'Offen', '#1976D2'),
    category('ACTIVE', 2, 'In progress', 'In Bearbeitung', '#EF6C00'),
    category('RESOLVED', 3, 'Solved', 'Gelöst', '#2E7D32'),
    category('CLOSED', 4, 'Closed', 'Geschlossen', '#607D8B'),
  ],
  TicketType: [
    {
      TicketTypeId: 'T1',
      Descriptions: text('Malfunction', 'Störung'),
      Priorities: Object.values(Urgency),
      CatalogProfileId: 'BUILDING',
    },
    {
      TicketTypeId: 'T2',
      Descriptions: text('Request', 'Anfrage'),
      Priorities: [Urgency.NORMAL, Urgency.LOW],
      CatalogProfileId: 'BUILDING',
    },
  ],
  CatalogProfile: [
    {
      CatalogProfileId: 'BUILDING',
      Damages: { CatalogId: 'DAMAGES', CodeGroups: ['DAMAGE'] },
      Causes: { CatalogId: 'DAMAGES', CodeGroups: ['CAUSE'] },
      Parts: { CatalogId: 'DAMAGES', CodeGroups: ['PART'] },
      Tasks: { CatalogId: 'DAMAGES', CodeGroups: ['ACTION'] },
      Actions: { CatalogId: 'DAMAGES', CodeGroups: ['ACTION'] },
      DamageLocation: { CatalogId: 'DAMAGES', CodeGroups: ['PLACE'] },
    },
  ],
  Catalog: [
    {
      CatalogId: 'DAMAGES',
      CodeGroups: [
        codes('DAMAGE', 'Damage', 'Schaden', {
          LEAK: ['Leak', 'Leckage'],
          NOISE: ['Noise', 'Geräusch'],
          STANDSTILL: ['Standstill', 'Stillstand'],
        }),
        codes('CAUSE', 'Cause', 'Ursache', {
          WEAR: ['Wear', 'Verschleiß'],
          DIRT: ['Dirt', 'Verschmutzung'],
          OPERATION: ['Wrong operation', 'Fehlbedienung'],
        }),
        codes('PART', 'Part', 'Teil', { SEAL: ['Seal', 'Dichtung'], MOTOR: ['Motor', 'Motor'] }),
        codes('ACTION', 'Measure', 'Maßnahme', {
          REPLACE: ['Replace', 'Austauschen'],
          CLEAN: ['Clean', 'Reinigen'],
          ADJUST: ['Adjust', 'Einstellen'],
        }),
        codes('PLACE', 'Place', 'Ort', { CELLAR: ['Cellar', 'Keller'], ROOF: ['Roof', 'Dach'] }),
      ],
    },
    {
      CatalogId: 'CONDITION',
      CodeGroups: [
        codes('NOISE', 'Noise', 'Geräusch', { QUIET: ['Quiet', 'Leise'], LOUD: ['Loud', 'Laut'] }),
      ],
    },
  ],
};

/**
 * A function declaration, unlike the builders above, because `types` calls it while it is being
 * initialised. Declarations are hoisted; an arrow function in a `const` at this place would throw
 * a ReferenceError.
 */
function codes(
  CodeGroupId: string,
  english: string,
  german: string,
  names: Record<string, [english: string, german: string]>,
) {
  // Each key of `names` becomes a `CodeId` and its pair is spread into `text`: `LEAK: ['Leak',
  // 'Leckage']` gives the code `LEAK` with both names. The codes keep the order in which the keys
  // are written.
  return {
    CodeGroupId,
    Descriptions: text(english, german),
    Codes: Object.entries(names).map(([CodeId, name]) => ({ CodeId, Descriptions: text(...name) })),
  };
}
