import { answerOf } from '~/core/integration';
import { type MobileStatuses, type RecordOf, schema } from '~/schema';

/** An order that waits for technicians, with what its card shows. None of it is in the pools of the device. */
export interface BacklogItem {
  WorkOrder: RecordOf<'WorkOrder'>;
  Address?: string;
  Partner?: string;
  Asset?: { Title?: string };
  AssetLocation?: { Title?: string };
  /** The numbers of the tasks. */
  Tasks?: string[];
  TasksCount?: number;
  AssignedTasksCount?: number;
}

export interface BacklogPage {
  data?: BacklogItem[];
  /** Counted from 1. */
  page: number;
  pageCount: number;
  itemCount?: number;
}

export type BacklogAssignment = RecordOf<'WorkOrderSchedulingAssignment'> & { MobileStatus?: MobileStatuses };

/** Who does what of an order, and when. */
export interface BacklogDetails {
  Assignments?: BacklogAssignment[];
  Tasks?: RecordOf<'WorkOrderTask'>[];
  /** By the ids of the tasks. */
  Status?: Record<string, RecordOf<'Status'>>;
  /** By their e-mail addresses. */
  Users?: Record<string, RecordOf<'User'>>;
}

// The records in the answers are brought into the form that their kind describes, as those on the device.

export const toBacklogPage = answerOf<BacklogPage>({
  data: [
    {
      WorkOrder: schema.WorkOrder.fields,
      Address: 'text',
      Partner: 'text',
      Asset: { Title: 'text' },
      AssetLocation: { Title: 'text' },
      Tasks: ['text'],
      TasksCount: 'number',
      AssignedTasksCount: 'number',
    },
  ],
  page: 'anything',
  pageCount: 'anything',
  itemCount: 'number',
});

export const toBacklogDetails = answerOf<BacklogDetails>({
  Assignments: [schema.WorkOrderSchedulingAssignment.fields],
  Tasks: [schema.WorkOrderTask.fields],
  Status: { '*': schema.Status.fields },
  Users: { '*': schema.User.fields },
});
