/*
 * Expands the short form of an order, a `Job`, into the records of five pools. `ordersOf` passes
 * the jobs to one function for each pool. These don't hand ids around but derive them from the
 * order number, which is why two jobs must not share a number. Two of them build on others:
 * `partsOf` reads the task ids from `tasksOf`, and `statusesOf` reads the assignments from
 * `partsOf`.
 */
import { EAssetType, type MobileStatuses, type RecordOf } from '~/schema';
import type { Records } from '../cloud';
import { assetOf, branchOf } from './assets';
import { sites } from './customers';
import { NORTH } from './people';
import { at, Urgency } from './words';

/** One assignment of an order: who works on it and when, its status, and its tasks (by default all of the order's). */
interface Part {
  /**
   * Without a user the assignment gets an empty `UserId`.
   */
  user?: string;
  helpers?: string[];
  from: number;
  to: number;
  status?: MobileStatuses;
  /**
   * Positions in the order's task list, counted from zero: `[0, 2]` means the first and the third.
   * An empty list assigns none.
   */
  tasks?: number[];
  more?: RecordOf<'WorkOrderSchedulingAssignment'>;
}

export interface Job {
  number: number;
  title: string;
  description: string;
  /**
   * Also decides the address, the customer and the branch of the order. It may be a room.
   */
  asset: string;
  /** The order type; repair by default. */
  type?: string;
  workType?: string;
  priority?: keyof typeof Urgency;
  /**
   * A string is just the title. An object can add fields, such as the ids of forms, or replace the
   * defaults.
   */
  tasks: (string | (RecordOf<'WorkOrderTask'> & { Title: string }))[];
  /** A split order has one for each technician, an order that isn't planned yet has none. */
  parts: Part[];
  /**
   * Spread last, so it replaces what is derived from the other fields.
   */
  more?: RecordOf<'WorkOrder'>;
  comments?: { by: string; text: string; at: number; type: string }[];
}

export const planned = (days: number, from: string, to: string) => ({
  from: at(days, from),
  to: at(days, to),
});

/** The ids of the order with this number and of its parts. */
export const orderId = (number: number) => `ORDER-${number}`;
/**
 * Counts from zero but names from one: `partId(4711)` gives `PART-4711-1`, the first part.
 */
export const partId = (number: number, index = 0) => `PART-${number}-${index + 1}`;

/** The fields by which a record belongs to this order. */
export const onOrder = (number: number) => ({
  ObjectId: orderId(number),
  ObjectType: 'WorkOrder',
  OrganizationId: NORTH,
  WorkOrderSchedulingAssignmentId: partId(number),
});

function orderOf({
  number,
  title,
  description,
  asset,
  type = 'PM01',
  more,
  ...job
}: Job): RecordOf<'WorkOrder'> {
  const { AddressId, BusinessPartnerId, BusinessPartnerContactId, ...place } = assetOf(asset);
  // Without a site under this address, both stay undefined.
  const [Latitude, Longitude] = sites.find(({ id }) => id === AddressId)?.position ?? [];
  // A room is stored as the location, and the asset stays empty. Any other asset is stored as
  // such, with its superior asset as the location.
  const isRoom = place.Type === EAssetType.LOCATION;
  // The order lasts from the start of the first part to the end of the last one, so the parts must
  // be listed in order of time. Without parts it lies 14 to 21 days ahead.
  return {
    OrderId: orderId(number),
    ExternalId: String(number),
    Title: title,
    Description: description,
    OrderTypeId: type,
    WorkTypeId: job.workType ?? 'REPAIR',
    PriorityId: Urgency[job.priority ?? 'NORMAL'],
    OrganizationId: branchOf(asset),
    AssetId: isRoom ? '' : asset,
    AssetLocationId: isRoom ? asset : place.SuperiorAssetId,
    AddressId,
    Latitude,
    Longitude,
    BusinessPartnerId,
    BusinessPartnerContactId,
    StartDate: job.parts[0]?.from ?? at(14),
    EndDate: job.parts.at(-1)?.to ?? at(21),
    IsPoolOrder: false,
    ...more,
  };
}

/**
 * The counters go up in tens with leading zeros, `0010`, `0020`, so that they also sort correctly
 * as text.
 */
const tasksOf = ({ number, tasks, asset }: Job): RecordOf<'WorkOrderTask'>[] =>
  tasks.map((task, index) => ({
    TaskId: `TASK-${number}-${index + 1}`,
    OrderId: orderId(number),
    OrganizationId: branchOf(asset),
    TaskCounter: String(10 * (index + 1)).padStart(4, '0'),
    Duration: '60',
    DurationUnit: 'MIN',
    ...(typeof task === 'string' ? { Title: task } : task),
  }));

function partsOf(job: Job): RecordOf<'WorkOrderSchedulingAssignment'>[] {
  const tasks = tasksOf(job);
  // All parts share the id of the first as `GroupId`, and count as split from two parts on. A task
  // that isn't in the part's list becomes an empty array, which `flatMap` drops.
  return job.parts.map((part, index) => ({
    WorkOrderSchedulingAssignmentId: partId(job.number, index),
    GroupId: partId(job.number),
    IsSplit: job.parts.length > 1,
    OrderId: orderId(job.number),
    OrganizationId: branchOf(job.asset),
    UserId: part.user ?? '',
    AdditionalUserIds: part.helpers ?? [],
    StartDate: part.from,
    EndDate: part.to,
    TaskIds: tasks.flatMap(({ TaskId = '' }, place) => ((part.tasks?.includes(place) ?? true) ? TaskId : [])),
    ...part.more,
  }));
}

/** The statuses of the assignments and their tasks. Without a status they are open. */
const statusesOf = (job: Job): RecordOf<'Status'>[] =>
  partsOf(job).flatMap(
    ({ WorkOrderSchedulingAssignmentId = '', OrderId, OrganizationId, TaskIds = [] }, index) => {
      // `partsOf` makes exactly one assignment from each part, so the index fits both lists.
      const MobileStatus = job.parts[index]?.status;
      if (!MobileStatus) return [];
      const status = { WorkOrderSchedulingAssignmentId, OrderId, OrganizationId, MobileStatus };
      // Place 0 is the assignment itself, and the tasks follow. A part with two tasks thus gives
      // three records with the same status.
      return [WorkOrderSchedulingAssignmentId, ...TaskIds].map((id, place) => ({
        ...status,
        StatusId: id,
        ObjectId: id,
        ObjectType: place ? 'WorkOrderTask' : 'WorkOrderSchedulingAssignment',
      }));
    },
  );

/** Lets the technicians edit the order with this number. */
export const editableOrder = (number: number): RecordOf<'Status'> => ({
  StatusId: `Temp~${orderId(number)}`,
  ObjectId: `Temp~${orderId(number)}`,
  OrderId: orderId(number),
  WorkOrderSchedulingAssignmentId: partId(number),
  StatusCategoryKey: 'OPEN',
});

/**
 * Comments belong to the order as a whole, but carry the id of its first part.
 */
const commentsOf = ({ number, asset, comments = [] }: Job): RecordOf<'Comment'>[] =>
  comments.map((comment, index) => ({
    CommentId: `COMMENT-${number}-${index + 1}`,
    ObjectId: orderId(number),
    ObjectType: 'WorkOrder',
    OrganizationId: branchOf(asset),
    WorkOrderSchedulingAssignmentId: partId(number),
    CommentType: comment.type,
    Text: comment.text,
    TextLanguage: 'EN',
    ChangeControl: { UserId: comment.by, TimeStamp: comment.at },
  }));

/** All records of these orders. */
export const ordersOf = (jobs: Job[]): Records => ({
  WorkOrder: jobs.map(orderOf),
  WorkOrderTask: jobs.flatMap(tasksOf),
  WorkOrderSchedulingAssignment: jobs.flatMap(partsOf),
  Status: jobs.flatMap(statusesOf),
  Comment: jobs.flatMap(commentsOf),
});
