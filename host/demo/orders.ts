/*
 * Describes the orders as short jobs, lets a single call of ordersOf expand them into records, and
 * then adds a further status to those that have a part. Most of the variety lies in the parts:
 * they have different states, some have helpers, a pool order has a part without a user, and one
 * order has no part at all. Assets, products, check lists, tools and contacts are named by id
 * only, so each id has to match a record defined elsewhere in the demo. Times are given relative
 * to a day, which keeps the orders current whenever the demo runs.
 */
import { contactOf } from './customers';
import { editableOrder, type Job, ordersOf, planned } from './jobs';
import { AYLIN, JONAS, LENA, MARTA, NILS, OFFICE } from './people';
import { METER_REPLACEMENT } from './types';
import { at } from './words';

/**
 * It is spread into a task, where it adds the field WorkPermitCheckListIds. Only the first task of
 * order 4720 takes it, so the permit hangs on that task and not on the whole order. A task given
 * as a plain string can't carry it and has to become an object first.
 */
const CLIMBING = { WorkPermitCheckListIds: ['ROOF-PERMIT'] };

/**
 * A task is a title or an object with more fields. The tasks of a part are positions in that list:
 * in 4722 Lena has 0 and 1, the ground and first floor, and Marta has 2. A pool order needs
 * IsPoolOrder and a part without a user; 4730 also names a team role. In 4689 the part lies on day
 * -3 but the order ended on day -4, so it is late in both respects. The comments of 4698 fall on
 * both sides of midnight. In the long description of 4720, the backslash at a line's end joins two
 * lines, while the other breaks stay in the text.
 */
const jobs: Job[] = [
  {
    number: 4711,
    title: 'Pump leaks in the boiler room',
    description:
      'Water drips from circulation pump 3 and has reached the corridor. The shaft seal is probably worn. ' +
      'The porter has a key and expects you.',
    asset: 'TH-PUMP-3',
    priority: 'URGENT',
    tasks: [
      {
        Title: 'Replace the shaft seal',
        Description: 'Close both valves first. The motor stays on its feet; only the head comes off.',
        Duration: '90',
      },
      { Title: 'Check pressure and noise', CheckListIds: ['PUMP-CHECK'] },
    ],
    parts: [
      { user: LENA, ...planned(0, '08:00', '10:30'), more: { ToolIds: ['LEAK-FINDER'], IsFixed: true } },
    ],
    more: {
      StartDate: at(0, '07:30'),
      EndDate: at(0, '12:00'),
      TicketId: 'TICKET-1',
      BusinessPartners: [{ BusinessPartnerId: contactOf('TOWN-HALL'), BusinessPartnerRole: 'JANITOR' }],
      ExtensionFieldOne: ['Side door, ring twice'],
      ExtensionFieldTwo: ['Full service'],
      ProductAvailabilityStatus: 'Available',
      PlannedProducts: [
        { ProductId: 'SEAL-32', Amount: 1, StorageLocation: 'VAN-7', ReservationNumber: 'R-1001' },
        { ProductId: 'GASKET-SET', Amount: 1, StorageLocation: 'VAN-7', ReservationNumber: 'R-1002' },
      ],
    },
    comments: [
      {
        by: OFFICE,
        text: 'The caretaker has closed the valve before the pump.',
        at: at(0, '07:10'),
        type: 'NOTE',
      },
    ],
  },
  {
    number: 4712,
    title: 'Heat pump switches off at night',
    description: 'Guests on the third floor complain of cold rooms in the morning.',
    asset: 'HO-HEAT-PUMP',
    priority: 'HIGH',
    tasks: ['Read the error memory', 'Check the refrigerant circuit'],
    parts: [{ user: LENA, helpers: [JONAS], ...planned(0, '11:00', '13:00'), status: 'IN_PROGRESS' }],
    comments: [
      { by: JONAS, text: 'Error E14 since Monday, always at 2:40.', at: at(0, '11:20'), type: 'NOTE' },
      { by: LENA, text: 'The sensor of the outdoor unit was loose.', at: at(0, '11:45'), type: 'CUSTOMER' },
    ],
  },
  {
    number: 4713,
    title: 'Hot water takes minutes to arrive',
    description: 'Rooms 301 to 312. The circulation line may be blocked.',
    asset: 'HO-TANK',
    type: 'PM03',
    workType: 'ADVICE',
    tasks: ['Check the circulation line'],
    parts: [{ user: JONAS, helpers: [LENA], ...planned(0, '13:30', '14:30'), status: 'TRAVEL_TO' }],
  },
  {
    number: 4705,
    title: 'Boiler: replace the ignition',
    description: 'Waits for the part, which the main store expects today.',
    asset: 'TH-BOILER',
    tasks: ['Replace the ignition', 'Measure the exhaust gas'],
    parts: [{ user: LENA, ...planned(-1, '13:00', '15:00'), status: 'PAUSED' }],
  },
  {
    number: 4698,
    title: 'Overhaul of well pump 1',
    description: 'Two days of work. The pump is out of its shaft.',
    asset: 'WW-PUMP-1',
    type: 'PM02',
    tasks: ['Dismantle', 'Replace the bearings', 'Assemble and test'],
    parts: [{ user: LENA, ...planned(-1, '07:00', '12:00'), status: 'PARTLY_FINISHED' }],
    more: { PlannedProducts: [{ ProductId: 'BEARING-6204', Amount: 4, StorageLocation: 'MAIN-NORTH' }] },
    comments: [
      { by: LENA, text: 'Both bearings had run dry.', at: at(-1, '09:30'), type: 'CUSTOMER' },
      { by: LENA, text: 'The shaft is straight and can stay.', at: at(0, '00:05'), type: 'CUSTOMER' },
      { by: LENA, text: 'They want a discount.', at: at(0, '00:10'), type: 'INTERNAL' },
    ],
  },
  {
    number: 4701,
    title: 'Vent the radiators of the council chamber',
    description: '',
    asset: 'TH-BOILER-ROOM',
    type: 'PM03',
    priority: 'LOW',
    tasks: ['Vent the radiators'],
    parts: [{ user: LENA, ...planned(0, '07:00', '07:45'), status: 'FINISHED' }],
  },
  {
    number: 4689,
    title: 'Ventilation unit 3 stands still',
    description: 'The classrooms on the second floor have no fresh air. Should have been done days ago.',
    asset: 'SC-VENT-3',
    priority: 'HIGH',
    tasks: ['Find the fault'],
    parts: [{ user: LENA, ...planned(-3, '09:00', '11:00') }],
    more: { StartDate: at(-4, '07:00'), EndDate: at(-4, '16:00') },
  },
  {
    number: 4720,
    title: 'Change the filters of all units',
    description: `Once a year, before the heating season.

1. The caretaker unlocks the roof and the switch room.
2. Switch off one unit at a time, and hang up the sign.
3. Change both filters. The arrows point with the air.
4. Clean the housing, and look after belts and seals.
5. Switch on, and wait until the pressure drop is < 80 Pa.

The school doesn't take the old filters: they go back to the workshop, in the closed bags. Lessons end at 13:00, and \
until then no two units of the same floor may stand still.`,
    asset: 'SC-ROOF',
    type: 'PM02',
    workType: 'MAINTENANCE',
    tasks: [
      {
        Title: 'Change the filters',
        Description: 'Two filters F7 for each unit. Write the date on the frame.',
        SmartFormIds: ['FILTER-FORM'],
        ExtensionFieldOne: ['Units 1 to 3'],
        ...CLIMBING,
      },
      'Clean the housings',
      {
        Title: 'Check the belts and the bearings of the fans, and replace what would not last until spring',
        Description: 'A belt gives way by a thumb at most. Listen to the bearings while the fan runs down.',
      },
      'Measure the pressure drop',
    ],
    parts: [
      {
        user: LENA,
        helpers: [JONAS, NILS],
        ...planned(1, '08:00', '12:00'),
        more: { Tags: ['Three people'] },
      },
    ],
    more: {
      AssetList: ['SC-VENT-1', 'SC-VENT-2', 'SC-VENT-3'].map(AssetId => ({
        AssetListId: AssetId,
        AssetId,
        IsConfirmed: false,
        CheckListIds: [],
        SmartFormIds: ['FILTER-FORM'],
      })),
      PlannedProducts: [{ ProductId: 'FILTER-F7', Amount: 6, StorageLocation: 'MAIN-NORTH' }],
    },
  },
  {
    number: 4721,
    title: 'Replace the water meter',
    description: 'Its calibration ends this year.',
    asset: 'HO-METER',
    type: METER_REPLACEMENT,
    workType: 'METER',
    tasks: ['Replace the meter'],
    parts: [{ user: LENA, ...planned(2, '10:00', '11:00') }],
    more: {
      AssetList: ['HO-METER', 'HO-METER-2'].map(AssetId => ({
        AssetListId: `4721-${AssetId}`,
        AssetId,
        IsConfirmed: false,
        CheckListIds: [],
        SmartFormIds: [],
      })),
    },
  },
  {
    number: 4722,
    title: 'Flush the heating of the town hall',
    description: 'Two floors a day, with two teams.',
    asset: 'TH-BOILER-ROOM',
    type: 'PM02',
    tasks: ['Ground floor', 'First floor', 'Second floor'],
    parts: [
      { user: LENA, ...planned(3, '08:00', '16:00'), tasks: [0, 1] },
      { user: MARTA, ...planned(3, '08:00', '16:00'), tasks: [2] },
    ],
  },
  {
    number: 4730,
    title: 'Dripping tap in the staff kitchen',
    description: 'Whoever is near.',
    asset: 'HOTEL-SITE',
    type: 'PM03',
    priority: 'LOW',
    tasks: ['Replace the washer'],
    parts: [planned(0, '08:00', '17:00')],
    more: { IsPoolOrder: true, TeamRoles: [{ TeamRoleId: 'PLUMBER', UserId: LENA }] },
  },
  {
    number: 4731,
    title: 'Well pump 2 is louder than usual',
    description: 'Not urgent, but somebody should listen to it this week.',
    asset: 'WW-PUMP-2',
    tasks: ['Check the bearings'],
    parts: [planned(1, '08:00', '17:00')],
    more: { IsPoolOrder: true },
  },
  {
    number: 4740,
    title: 'Yearly service of the gas boiler',
    description: 'Not planned yet.',
    asset: 'TH-BOILER',
    type: 'PM02',
    tasks: ['Clean the burner', 'Measure the exhaust gas'],
    parts: [],
  },
  {
    number: 5101,
    title: 'Chiller of the operating wing: alarm',
    description: 'The clinic has moved two operations. Report to the technical office first.',
    asset: 'CL-CHILLER',
    priority: 'URGENT',
    tasks: ['Find the leak', 'Refill the antifreeze'],
    parts: [{ user: AYLIN, ...planned(0, '08:00', '11:00'), status: 'POSTPROCESSING' }],
  },
  {
    number: 5102,
    title:
      'Notfallkälteversorgung der Kernspintomographie überprüfen, Wärmerückgewinnungsanlage einregulieren',
    description: '',
    asset: 'CL-COOLING',
    type: 'PM02',
    tasks: ['Sicherheitsabschaltung der Kälteerzeugungsanlage prüfen', 'Probelauf'],
    parts: [{ user: AYLIN, helpers: [NILS], ...planned(1, '09:00', '10:00') }],
  },
  {
    number: 5103,
    title: 'Cold draught in the waiting room',
    description: '',
    asset: 'CLINIC-SITE',
    type: 'PM03',
    tasks: ['Adjust the air outlets'],
    parts: [planned(0, '08:00', '17:00')],
    more: { IsPoolOrder: true },
  },
];

/**
 * The result is kept because the export reads it twice: once to spread all kinds of records, and
 * once for Status, whose key comes after the spread and would otherwise drop the original entries.
 * Status is optional, and spreading undefined into an array throws, hence the empty list as
 * fallback. In flatMap an order without parts yields an empty array, which vanishes: 4740 gets no
 * entry from editableOrder, while the other 15 of the 16 jobs get one. Pool orders count among
 * these, because their part exists even without a user.
 */
const records = ordersOf(jobs);

/** The orders of an ordinary week, which can be edited. Orders that show one feature are in a file of their own. */
export const orders = {
  ...records,
  Status: [
    ...(records.Status ?? []),
    ...jobs.flatMap(({ number, parts }) => (parts.length ? editableOrder(number) : [])),
  ],
};
