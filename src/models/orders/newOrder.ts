import { toLowerFirstLetter } from '~/core/helpers/text';
import type { RootState } from '~/core/store';
import { UtilsManager } from '~/platform';
import { EDataSource, type ExtensionFieldIdEnum, type RecordOf, UnitsOfWork } from '~/schema';
import { serializeExtensionFields } from '../assets/extensionFieldValues';
import type { NewAttachment } from '../attachments/attachmentRecords';
import { selectWorkOrderCreationSettings } from '../settings/workOrderCreationSettings';
import { type Belongings, toBelongings } from './orderBelongings';

type Order = RecordOf<'WorkOrder'>;
type Checklists = Pick<
  RecordOf<'WorkOrderTask'>,
  'CheckListIds' | 'WorkPermitCheckListIds' | 'WorkCompleteCheckListIds'
>;

/** What the form for a new order asks for. */
export interface NewOrder
  extends Checklists,
    Pick<
      Order,
      'AssetId' | 'AssetLocationId' | 'Description' | 'OrderTypeId' | 'PriorityId' | 'Title' | 'WorkTypeId'
    > {
  StartDate: number;
  EndDate?: number;
  extensions?: Record<string, unknown>;
  /** Those staged for the order. */
  images: NewAttachment[];
  /** It is made here and at once, not by the cloud. */
  hasDirectProcessing?: boolean;
  /** It follows the selected order. */
  isFollowUp?: boolean;
}

/**
 * An order that the cloud is to make, as "write-work-orders-mobile" takes it. By the id of its task the cloud knows
 * whether it has made it before: its answer may have been lost.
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
  /** As ISO 8601; an end that isn't set is "". */
  startDate: string;
  endDate: string;
  createdOn: number;
  workOrderTasks: [LocalTask];

  // The rest isn't sent, nor are the belongings.
  /** The order that the cloud has made of it. Only its belongings are still to be stored. */
  orderId?: string;
  /** Why the cloud refused it, as the user has been told. */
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
    ...serializeExtensionFields(given.extensions),
    WorkOrderTasks: [{ OrganizationId, TaskCounter: firstCounter, TaskId, Title }],
  };
}

export async function toLocalOrder(given: NewOrder, state: RootState): Promise<LocalWorkOrder> {
  const { Title: title, Description: description, EndDate } = given;
  const { Email, MainOrganizationId: organizationId } = state.app.user;
  const extensions = Object.entries(serializeExtensionFields(given.extensions));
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
        taskId: await UtilsManager.generateUUID(),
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
    ...(await toBelongings(given, state)),
  };
}
