/*
 * Sets up five defects as tickets and one order that came out of them. Each ticket is joined to
 * the order by a relation that runs from the ticket to the order, built from the finished ticket
 * list, so a new ticket is linked without further work. REQUEST-1 is the detailed one, with an
 * item, a task, actions, comments and a photo. Its codes for damage and part are explained by the
 * catalog at the end, which the two pump profiles point to. The statuses of the order and of the
 * tickets are joined in one list, since a later Status key replaces the spread one.
 */
import { LinkTypes, type RecordOf } from '~/schema';
import type { Records } from '../cloud';
import before from './files/gauge-before.jpg?inline';
import { orderId, ordersOf, planned } from './jobs';
import { JONAS, LENA, NORTH } from './people';
import { ticketsOf } from './tickets';
import { at, text, Urgency } from './words';

/**
 * All relations lead to this order, and its asset list entries carry the number in their ids, as
 * in 6650-WW-PUMP-1.
 */
const NUMBER = 6650;

/**
 * The statuses cover open, active, resolved and closed requests, so all four can be seen in one
 * order. ItemId ties the task of REQUEST-1 to its item and must be the same in both; the actions
 * have ids of their own and name no item. A group and its code belong together: DRIPS is looked up
 * in PUMP-DAMAGE, SHAFT-SEAL in PUMP-PART. REQUEST-2 has no priority, which is allowed.
 */
const defects = ticketsOf(
  [
    {
      id: 'REQUEST-1',
      asset: 'WW-PUMP-1',
      status: 'ACTIVE',
      more: {
        Title: 'Well pump 1 loses water',
        Description: 'About a litre an hour, at the shaft.',
        Priority: Urgency.HIGH,
        CreatedBy: JONAS,
        ReportedBy: JONAS,
        Items: [
          {
            ItemId: 'REQUEST-1-SEAL',
            DamageGroup: 'PUMP-DAMAGE',
            DamageCode: 'DRIPS',
            DamageDescription: 'More when it starts',
            PartGroup: 'PUMP-PART',
            PartCode: 'SHAFT-SEAL',
          },
        ],
        Tasks: [
          {
            ItemId: 'REQUEST-1-SEAL',
            TaskGroup: 'ACTION',
            TaskCode: 'REPLACE',
            TaskDescription: 'With the pump off',
          },
        ],
        Actions: [
          { ActionId: 'REQUEST-1-FIRST', ActionGroup: 'ACTION', ActionCode: 'CLEAN' },
          { ActionId: 'REQUEST-1-SECOND', ActionGroup: 'ACTION', ActionCode: 'ADJUST' },
        ],
      },
    },
    { id: 'REQUEST-2', asset: 'WW-PUMP-2', status: 'OPEN', more: { Title: 'Well pump 2 starts slowly' } },
    {
      id: 'REQUEST-3',
      asset: 'HO-TANK',
      status: 'OPEN',
      more: { Title: 'Insulation of the tank is torn', Priority: Urgency.LOW },
    },
    {
      id: 'REQUEST-4',
      asset: 'HO-HEAT-PUMP',
      status: 'RESOLVED',
      more: { Title: 'Fan of the heat pump hums', Priority: Urgency.NORMAL },
    },
    {
      id: 'REQUEST-5',
      asset: 'WW-FILTER',
      status: 'CLOSED',
      more: { Title: '20 % less water behind the filter', Priority: Urgency.NORMAL },
    },
  ],
  900_650,
);

/**
 * These comments belong to the ticket and not to an order, so they name it by ObjectId and
 * ObjectType and set the organization themselves. The ticket is fixed to REQUEST-1. The id has to
 * be unique among its comments: 'JONAS' gives REQUEST-1-JONAS.
 */
const comment = (id: string, UserId: string, Text: string, time: string): RecordOf<'Comment'> => ({
  CommentId: `REQUEST-1-${id}`,
  ObjectId: 'REQUEST-1',
  ObjectType: 'Ticket',
  OrganizationId: NORTH,
  Text,
  TextLanguage: 'EN',
  ChangeControl: { UserId, TimeStamp: at(-1, time) },
});

/**
 * Unlike a list of jobs, this already holds the finished records, which the export spreads and
 * whose Status it reads again. The order's own asset is the heat pump, and the well pumps come in
 * through the asset list. Both tasks name the same check list, so it has to be filled in for each
 * task separately, not once for the order.
 */
const jobs = ordersOf([
  {
    number: NUMBER,
    title: 'Repair what the yearly round has found',
    description: 'Five defects at the waterworks and in the hotel. Report what else you find.',
    asset: 'HO-HEAT-PUMP',
    priority: 'LOW',
    tasks: [
      { Title: 'Repair the well pumps', CheckListIds: ['PUMP-CHECK'] },
      { Title: 'Check the pump of the heating', CheckListIds: ['PUMP-CHECK'] },
    ],
    parts: [{ user: LENA, ...planned(6, '08:00', '12:00') }],
    more: {
      AssetList: ['WW-PUMP-1', 'WW-PUMP-2'].map(AssetId => ({
        AssetListId: `${NUMBER}-${AssetId}`,
        AssetId,
        SmartFormIds: ['FILTER-FORM'],
      })),
    },
  },
]);

/**
 * Makes one code of a catalog group, with its name in two languages. The id is what a ticket
 * stores, so renaming DRIPS or SHAFT-SEAL here means changing REQUEST-1 as well. NO-FLOW and
 * IMPELLER are used by no ticket here and only give the lists a second choice. A code is found
 * through its group, and the group through the profile: Damages leads to PUMP-DAMAGE, Parts to
 * PUMP-PART. Both profiles have the same content and differ only in their id, PUMP and T1~PUMP.
 */
const named = (id: string, english: string, german: string) => ({
  CodeId: id,
  Descriptions: text(english, german),
});

/** An order for the defects of a round. One of them has everything that a request can have. */
export const requests: Records = {
  ...jobs,
  Ticket: defects.Ticket,
  Status: [...(jobs.Status ?? []), ...defects.Status],
  ObjectRelation: defects.Ticket.map(({ TicketId }) => ({
    ObjectRelationId: `ORIGIN-${TicketId}`,
    LinkType: LinkTypes.ORIGIN_OF,
    FromObjectId: TicketId,
    FromObjectType: 'Ticket',
    ToObjectId: orderId(NUMBER),
    ToObjectType: 'WorkOrder',
  })),
  Comment: [
    comment('JONAS', JONAS, 'I have tightened the gland. It still drips.', '14:10'),
    comment('LENA', LENA, 'Then it needs a new seal. I bring one.', '14:30'),
  ],
  Attachment: [
    {
      DocumentId: 'REQUEST-1-PHOTO',
      DocumentType: 'IMAGE',
      ObjectId: 'REQUEST-1',
      ObjectType: 'Ticket',
      OrganizationId: NORTH,
      WorkOrderSchedulingAssignmentId: '',
      Description: 'Gauge beside the pump',
      Extension: 'jpeg',
      Data: before,
      MetaInformation: { MimeType: 'image/jpeg', Size: String(before.length) },
      ChangeControl: { UserId: JONAS, TimeStamp: at(-1, '14:00') },
    },
  ],
  // Pumps have damages and parts of their own. The profile that counts also names the type of the request.
  CatalogProfile: ['PUMP', 'T1~PUMP'].map(CatalogProfileId => ({
    CatalogProfileId,
    Damages: { CatalogId: 'PUMPS', CodeGroups: ['PUMP-DAMAGE'] },
    Causes: { CatalogId: 'DAMAGES', CodeGroups: ['CAUSE'] },
    Parts: { CatalogId: 'PUMPS', CodeGroups: ['PUMP-PART'] },
    Tasks: { CatalogId: 'DAMAGES', CodeGroups: ['ACTION'] },
    Actions: { CatalogId: 'DAMAGES', CodeGroups: ['ACTION'] },
    DamageLocation: { CatalogId: 'DAMAGES', CodeGroups: ['PLACE'] },
  })),
  Catalog: [
    {
      CatalogId: 'PUMPS',
      CodeGroups: [
        {
          CodeGroupId: 'PUMP-DAMAGE',
          Descriptions: text('Damage of a pump', 'Schaden einer Pumpe'),
          Codes: [named('DRIPS', 'Drips', 'Tropft'), named('NO-FLOW', 'No flow', 'Fördert nicht')],
        },
        {
          CodeGroupId: 'PUMP-PART',
          Descriptions: text('Part of a pump', 'Teil einer Pumpe'),
          Codes: [
            named('SHAFT-SEAL', 'Shaft seal', 'Wellendichtung'),
            named('IMPELLER', 'Impeller', 'Laufrad'),
          ],
        },
      ],
    },
  ],
};
