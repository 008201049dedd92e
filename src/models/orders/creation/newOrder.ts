import { toLowerFirstLetter } from '~/core/helpers/text';
import type { RootState } from '~/core/store';
import { UtilsManager } from '~/platform';
import { EDataSource, type ExtensionFieldIdEnum, MobileStatuses, type RecordOf, UnitsOfWork } from '~/schema';
import { serializeExtensionFields } from '../../assets/extensionFieldValues';
import type { NewAttachment } from '../../attachments/attachmentRecords';
import { selectWorkOrderCreationSettings } from '../../settings/workOrderCreationSettings';
import { newTask } from '../tasks';
import { type Belongings, toBelongings } from './orderBelongings';

type Order = RecordOf<'WorkOrder'>;
type Checklists = Pick<
  RecordOf<'WorkOrderTask'>,
  'CheckListIds' | 'WorkPermitCheckListIds' | 'WorkCompleteCheckListIds'
>;

/** The values of the form for a new order. */
export interface NewOrder
  extends Checklists,
    Pick<
      Order,
      'AssetId' | 'AssetLocationId' | 'Description' | 'OrderTypeId' | 'PriorityId' | 'Title' | 'WorkTypeId'
    > {
  StartDate: number;
  EndDate?: number;
  extensions?: Record<string, unknown>;
  /** The pictures that the form has staged for the order. */
  images: NewAttachment[];
  /** The order is created on the device instead of in the cloud. */
  hasDirectProcessing?: boolean;
  /** The new order is a follow-up of the selected one. */
  isFollowUp?: boolean;
  /** The refused order that the user has corrected. The new one takes its place in the queue. */
  refused?: LocalWorkOrder;
}

/**
 * An order for the integration "write-work-orders-mobile", which creates it in the cloud. If the answer was lost, the
 * cloud recognises a repeated order by the id of its task.
 */
export interface LocalWorkOrder extends ExtensionFields, Belongings {
  userId?: string;
  source: EDataSource;
  organizationId?: string;
  priorityId?: string;
  orderTypeId?: string;
  title?: string;
  description?: string;
  workTypeId?: string;
  assetId?: string;
  assetLocationId?: string;
  /** Dates as ISO 8601. Without an end date `endDate` is "". */
  startDate: string;
  endDate: string;
  createdOn: number;
  workOrderTasks: [LocalTask];

  // The following fields and the belongings are not sent.
  /** The order's id in the cloud, once it was created there. Only its belongings still have to be stored. */
  orderId?: string;
  /** Set if the cloud has accepted the order without telling its id. Only the belongings still wait for that. */
  isAccepted?: boolean;
  /** The reason why the cloud has refused the order. */
  refusal?: string;
}

type ExtensionFields = { [Field in ExtensionFieldIdEnum as Uncapitalize<Field>]?: string[] };

interface LocalTask {
  taskId: string;
  taskCounter: string;
  title?: string;
  description?: string;
  duration: string;
  durationUnit: string;
  checkListIds: string[];
  workPermitCheckListIds: string[];
  workCompleteCheckListIds: string[];
  isFromOrderCreation: boolean;
  organizationId?: string;
}

const firstCounter = '0010';

/** The fields that the customer has defined. A list from which the user has removed everything is no value. */
const toExtensionFields = ({ extensions = {} }: NewOrder) =>
  serializeExtensionFields(
    Object.fromEntries(Object.entries(extensions).filter(([, value]) => [value].flat().length)),
  );

export function toOrder(given: NewOrder, OrderId: string, TaskId: string, state: RootState): Order {
  const {
    AssetId,
    AssetLocationId,
    Description,
    OrderTypeId = '',
    PriorityId,
    StartDate,
    Title,
    WorkTypeId,
  } = given;
  const { MainOrganizationId: OrganizationId } = state.app.user;
  const hasEnd = selectWorkOrderCreationSettings(state, OrderTypeId)?.Fields?.some(
    ({ Key, IsVisible }) => Key === 'END_DATE' && IsVisible,
  );
  return {
    AssetId,
    AssetLocationId,
    Description,
    PriorityId,
    StartDate,
    Title,
    OrderTypeId,
    WorkTypeId,
    OrderId,
    ...(hasEnd && { EndDate: given.EndDate }),
    IsPoolOrder: false,
    ExternalId: '',
    OrganizationId,
    TicketId: '',
    ...toExtensionFields(given),
    WorkOrderTasks: [{ OrganizationId, TaskCounter: firstCounter, TaskId, Title }],
  };
}

/** The task of an order that is created on the device. */
export const toFirstTask = (given: NewOrder, OrderId: string, TaskId: string, { app }: RootState) =>
  newTask({
    TaskId,
    OrderId,
    Title: given.Title,
    CheckListIds: given.CheckListIds ?? [],
    WorkPermitCheckListIds: given.WorkPermitCheckListIds ?? [],
    WorkCompleteCheckListIds: given.WorkCompleteCheckListIds ?? [],
    IsFromOrderCreation: true,
    Duration: '60',
    OrganizationId: app.user.MainOrganizationId,
    TaskCounter: firstCounter,
  });

const HOUR = 3_600_000;

/** Assigns an order that is created on the device to the current user. */
export const toOwnAssignment = (
  { StartDate }: NewOrder,
  OrderId: string,
  TaskId: string,
  id: string,
  { app }: RootState,
): RecordOf<'WorkOrderSchedulingAssignment'> => ({
  OrderId,
  StartDate,
  EndDate: StartDate + HOUR,
  TaskIds: [TaskId],
  MobileStatus: MobileStatuses.DISPATCHED,
  WorkOrderSchedulingAssignmentId: id,
  GroupId: id,
  OrganizationId: app.user.MainOrganizationId,
  UserId: app.user.Email,
});

export async function toLocalOrder(given: NewOrder, state: RootState): Promise<LocalWorkOrder> {
  const { Title: title, Description: description, EndDate } = given;
  const { Email, MainOrganizationId: organizationId } = state.app.user;
  const extensions = Object.entries(toExtensionFields(given));
  return {
    userId: Email,
    source: EDataSource.CLOUD,
    organizationId,
    priorityId: given.PriorityId,
    orderTypeId: given.OrderTypeId,
    title,
    description,
    workTypeId: given.WorkTypeId,
    assetId: given.AssetId,
    assetLocationId: given.AssetLocationId,
    startDate: new Date(given.StartDate).toISOString(),
    endDate: EndDate ? new Date(EndDate).toISOString() : '',
    createdOn: Date.now(),
    ...Object.fromEntries(extensions.map(([field, values]) => [toLowerFirstLetter(field), values])),
    workOrderTasks: [
      {
        taskId: given.refused?.workOrderTasks[0].taskId ?? (await UtilsManager.generateUUID()),
        taskCounter: firstCounter,
        title,
        description,
        duration: '60',
        durationUnit: UnitsOfWork.MIN,
        checkListIds: given.CheckListIds ?? [],
        workPermitCheckListIds: given.WorkPermitCheckListIds ?? [],
        workCompleteCheckListIds: given.WorkCompleteCheckListIds ?? [],
        isFromOrderCreation: true,
        organizationId,
      },
    ],
    ...toBelongings(given, state),
  };
}
