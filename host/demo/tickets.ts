/*
 * Expands a short list of reported problems into ticket records and separate status records.
 * `ticketsOf` looks up each asset to fill in branch, location, address and business partner, adds
 * defaults, and lets the entry's own values override them. `tickets` adds the link from one ticket
 * to a work order.
 */
import { LinkTypes, type RecordOf, type TicketStatusCategoryType } from '~/schema';
import type { Records } from '../cloud';
import { assetOf, branchOf } from './assets';
import { orderId } from './jobs';
import { LENA, OFFICE } from './people';
import { at, Urgency } from './words';

/**
 * Holds what differs from ticket to ticket; `ticketsOf` supplies the rest.
 */
interface Reported {
  /**
   * Ties the ticket to its status record and to relations, so it has to be unique.
   */
  id: string;
  asset: string;
  /**
   * Goes into the `Status` record, not the ticket. `ACTIVE` becomes `Ticket~ACTIVE`, an id that
   * `category` in types.ts also builds.
   */
  status: TicketStatusCategoryType;
  /**
   * Spread last, so it wins over the defaults: `TICKET-3` becomes type `T2` instead of `T1`.
   */
  more: RecordOf<'Ticket'>;
}

/**
 * The position sets number and dates. The first ticket gets 900120 and runs from today to three
 * days ahead; the fourth gets 900123 and runs from three days ago to today.
 */
const reported: Reported[] = [
  {
    id: 'TICKET-1',
    asset: 'TH-PUMP-3',
    status: 'ACTIVE',
    more: {
      Title: 'Water on the floor of the boiler room',
      Description: 'The caretaker called at seven.',
      Priority: Urgency.URGENT,
      DamageDetails: {
        DamageStartDate: at(0, '06:50'),
        DamageEndDate: at(0, '07:50'),
        HasBreakdown: false,
        DamageLocationGroup: 'PLACE',
        DamageLocationCode: 'CELLAR',
      },
      Items: [
        {
          ItemId: 'ITEM-1',
          DamageGroup: 'DAMAGE',
          DamageCode: 'LEAK',
          CauseGroup: 'CAUSE',
          CauseCode: 'WEAR',
          PartGroup: 'PART',
          PartCode: 'SEAL',
        },
      ],
    },
  },
  {
    id: 'TICKET-2',
    asset: 'SC-VENT-2',
    status: 'OPEN',
    more: { Title: 'Unit 2 whistles', Priority: Urgency.NORMAL, CreatedBy: LENA, ReportedBy: LENA },
  },
  {
    id: 'TICKET-3',
    asset: 'HO-HEAT-PUMP',
    status: 'CLOSED',
    more: { Title: 'May guests see the plant room?', TicketType: 'T2', Priority: Urgency.LOW },
  },
  {
    id: 'TICKET-4',
    asset: 'CL-CHILLER',
    status: 'OPEN',
    more: { Title: 'Pressure falls by 0.2 bar a day', Priority: Urgency.HIGH },
  },
];

/** The records of these tickets, with their statuses. */
export const ticketsOf = (reported: Reported[], firstNumber: number) => ({
  Ticket: reported.map(({ id, asset, more }, index) => ({
    TicketId: id,
    ExternalId: String(firstNumber + index),
    TicketType: 'T1',
    ReportedBy: OFFICE,
    CreatedBy: OFFICE,
    OrganizationId: branchOf(asset),
    AssetId: asset,
    AssetLocationId: assetOf(asset).SuperiorAssetId,
    AddressId: assetOf(asset).AddressId,
    BusinessPartnerId: assetOf(asset).BusinessPartnerId,
    StartDate: at(-index, '07:00'),
    EndDate: at(3 - index, '07:00'),
    Items: [],
    Tasks: [],
    Actions: [],
    ...more,
  })),
  Status: reported.map(({ id, status }) => ({
    StatusId: `Ticket~${id}`,
    ObjectId: id,
    ObjectType: 'Ticket',
    IsActive: true,
    StatusCategoryTypeId: `Ticket~${status}`,
    StatusCategoryKey: status,
  })),
});

/**
 * The relation names its ticket by id, so renaming `TICKET-1` means changing it here too.
 */
export const tickets: Records = {
  ...ticketsOf(reported, 900_120),
  ObjectRelation: [
    {
      ObjectRelationId: 'ORIGIN-4711',
      LinkType: LinkTypes.ORIGIN_OF,
      FromObjectId: 'TICKET-1',
      FromObjectType: 'Ticket',
      ToObjectId: orderId(4711),
      ToObjectType: 'WorkOrder',
    },
  ],
};
