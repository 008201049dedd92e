/*
 * Supplies the settings of two forms that create orders, and one finished order whose partners
 * include an outside planner. The general form covers the shared list orderTypes, the follow-up
 * form only PM22. Both new types are then tied to one settings record, which opens the two
 * extension fields for editing. In the field lists IsMandatory stands after the spread of editable
 * or on, so it wins over a value from there. The order passes through ordersOf, and its partner
 * ids and roles are matched by the partner and role records at the end of the export.
 */
import { QueryOperator, QueryOptions, type RecordOf } from '~/schema';
import type { Records } from '../cloud';
import { contactOf } from './customers';
import { type Job, ordersOf, planned } from './jobs';
import { LENA } from './people';
import { editable, Organizations, on, orderSettings } from './settings';
import { orderType, orderTypes } from './types';
import { text } from './words';

/** The technician can correct all extension fields of start-ups and follow-up work. */
const START_UP = 'PM21';

/** Follow-up orders have a type of their own, since the form for a new order depends only on its type. */
const FOLLOW_UP = 'PM22';

/**
 * The id joins the order's partner entries to the single BusinessPartner record in the export. It
 * occurs twice in the order, since one partner can have several roles: each role is an entry of
 * its own, here PLANNING and ACCEPTANCE.
 */
const PLANNER = 'PLANNER';

/**
 * BusinessPartnerRole has to match a role id. PLANNING and ACCEPTANCE get their names in the
 * export below, while BILL_TO and JANITOR are only referred to here. Both extension fields hold
 * arrays, even for a single value. The job gives no priority, which Job allows.
 */
const jobs: Job[] = [
  {
    number: 6700,
    title: 'Start up the new filter pump',
    description: 'The planner wants to be there, and the caretaker knows the way to the filter hall.',
    asset: 'WW-HALL',
    type: START_UP,
    workType: 'INSPECTION',
    tasks: ['Check the direction of rotation', 'Run the pump for an hour'],
    parts: [{ user: LENA, ...planned(3, '08:00', '10:00') }],
    more: {
      ExtensionFieldOne: ['Gate 2, code at the office'],
      ExtensionFieldTwo: ['Full service'],
      BusinessPartners: [
        { BusinessPartnerId: 'WATERWORKS', BusinessPartnerRole: 'BILL_TO' },
        { BusinessPartnerId: contactOf('WATERWORKS'), BusinessPartnerRole: 'JANITOR' },
        { BusinessPartnerId: PLANNER, BusinessPartnerRole: 'PLANNING' },
        { BusinessPartnerId: PLANNER, BusinessPartnerRole: 'ACCEPTANCE' },
      ],
    },
  },
];

/**
 * This is the only condition of the check list rule in the form NEW: an order of type PM02 gets
 * PUMP-CHECK, one of type PM03 doesn't. With a single condition, AND has nothing to join. The form
 * FOLLOW-UP has no such rule.
 */
const isMaintenance = {
  Key: 'OrderTypeId',
  Comparator: QueryOptions.EQUALS,
  Values: ['PM02'],
  Operator: QueryOperator.AND,
};

/** The technician begins a new order at once. The office plans follow-up orders, so it wants to know more of them. */
const creationSettings: RecordOf<'WorkOrderCreationSettings'>[] = [
  {
    WorkOrderCreationSettingsId: 'NEW',
    Organizations,
    OrderTypes: orderTypes,
    IsCreation: true,
    HasDirectProcessing: true,
    Fields: [
      { Key: 'ORDER_WORK_TYPE', ...editable },
      { Key: 'START_DATE', ...editable, IsMandatory: true },
      { Key: 'END_DATE', ...editable },
      { Key: 'PRIORITY', ...editable, IsMandatory: true },
      { Key: 'DESCRIPTION', ...editable },
      { Key: 'ASSET', ...editable },
      { Key: 'IMAGES', ...editable },
    ],
    ExtensionField: { 'WorkOrder~ExtensionFieldOne': { ...on, IsMandatory: false } },
    CheckListRules: [{ Conditions: [isMaintenance], CheckListIds: ['PUMP-CHECK'] }],
  },
  {
    WorkOrderCreationSettingsId: 'FOLLOW-UP',
    Organizations,
    OrderTypes: [FOLLOW_UP],
    IsFollowOn: true,
    HasDirectProcessing: false,
    Fields: [
      { Key: 'START_DATE', ...editable },
      { Key: 'PRIORITY', ...editable },
      { Key: 'DESCRIPTION', ...editable, IsMandatory: true },
      { Key: 'ASSET', ...editable },
      { Key: 'IMAGES', ...editable },
    ],
    ExtensionField: { 'WorkOrder~ExtensionFieldTwo': { ...on, IsMandatory: true } },
  },
];

/** What the forms for new orders ask for, and an order with several partners. */
export const newOrders: Records = {
  ...ordersOf(jobs),
  OrderType: [
    orderType(START_UP, 'Start-up', 'Inbetriebnahme', ['INSPECTION']),
    orderType(FOLLOW_UP, 'Follow-up work', 'Folgearbeit', ['REPAIR', 'INSPECTION']),
  ],
  WorkOrderCreationSettings: creationSettings,
  WorkOrderSettings: [
    {
      ...orderSettings,
      WorkOrderSettingsId: 'START-UPS',
      Title: 'Start-ups and follow-up work',
      RelevantOrderTypes: [START_UP, FOLLOW_UP],
      ExtensionField: {
        'WorkOrder~ExtensionFieldOne': { ...on, IsEditable: true },
        'WorkOrder~ExtensionFieldTwo': { ...on, IsEditable: true },
      },
    },
  ],
  // The office doesn't know the address yet.
  BusinessPartner: [{ BusinessPartnerId: PLANNER, BusinessPartnerName: 'Brandt Water Engineering' }],
  BusinessPartnerRole: [
    { BusinessPartnerRoleId: 'PLANNING', Descriptions: text('Planner', 'Planung') },
    { BusinessPartnerRoleId: 'ACCEPTANCE', Descriptions: text('Accepts the work', 'Abnahme') },
  ],
};
