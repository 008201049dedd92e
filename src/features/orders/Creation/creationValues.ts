import type { AssetPickerValue } from '~/components/form';
import { toLowerFirstLetter } from '~/core/helpers/text';
import type { RootState } from '~/core/store';
import { selectAssetById } from '~/models/assets/assets';
import { extensionFieldEnumIds, getExtensionFieldId } from '~/models/assets/extensionFieldValues';
import type { LocalWorkOrder } from '~/models/orders/creation/newOrder';
import { selectOrder } from '~/models/orders/orders';
import { selectWorkOrderCreationSettings } from '~/models/settings/workOrderCreationSettings';
import { fieldEditable, hasField } from '~/models/tickets/ticketSettings';
import { EAssetType, type RecordOf } from '~/schema';

type Settings = RecordOf<'WorkOrderCreationSettings'>;

const HOUR = 60 * 60_000;

/** The owner of the pictures that are staged for the new order. */
export const NEW_ORDER = 'workOrderId_NEW';

/** The values of the form for a new order. */
export interface WorkOrderCreationValues {
  Title: string;
  OrderTypeId: string;
  WorkTypeId: string;
  PriorityId: string;
  StartDate: number;
  EndDate: number;
  Description: string;
  hasDirectProcessing: boolean;
  asset: AssetPickerValue;
  /** By the field's `Property`. */
  extensions: Record<string, string | string[] | null | undefined>;
}

/** The settings of the form. Until the user has chosen an order type, it shows the fields of a service call. */
export const selectSettingsInForce = (state: RootState, orderType: string) =>
  selectWorkOrderCreationSettings(state, orderType || 'PM03');

/**
 * A follow-up order starts with the title and the place of the open order. A refused order starts with everything that
 * was entered.
 */
export function getStartValues(
  state: RootState,
  isFollowUp: boolean,
  refused?: LocalWorkOrder,
): WorkOrderCreationValues {
  if (refused) return getEnteredValues(refused);
  const now = Date.now();
  return {
    Title: (isFollowUp && selectOrder(state).Title) || '',
    OrderTypeId: '',
    WorkTypeId: '',
    PriorityId: '',
    StartDate: now,
    EndDate: now + HOUR,
    Description: '',
    hasDirectProcessing: selectSettingsInForce(state, '')?.HasDirectProcessing ?? false,
    asset: isFollowUp ? findPlace(state) : {},
    extensions: {},
  };
}

const getEnteredValues = (order: LocalWorkOrder): WorkOrderCreationValues => ({
  Title: order.title ?? '',
  OrderTypeId: order.orderTypeId ?? '',
  WorkTypeId: order.workTypeId ?? '',
  PriorityId: order.priorityId ?? '',
  StartDate: Date.parse(order.startDate),
  EndDate: Date.parse(order.endDate) || 0,
  Description: order.description ?? '',
  hasDirectProcessing: false,
  asset: { assetId: order.assetId, locationId: order.assetLocationId },
  extensions: Object.fromEntries(
    extensionFieldEnumIds.flatMap(field => {
      const values = order[toLowerFirstLetter(field) as Uncapitalize<typeof field>];
      return values ? [[field, values]] : [];
    }),
  ),
});

/** The asset of the open order; without one, its location. */
function findPlace(state: RootState): AssetPickerValue {
  const { AssetId = '', AssetLocationId } = selectOrder(state);
  const type = selectAssetById(state, AssetId)?.Type;
  if (type === EAssetType.ASSET) return { assetId: AssetId };
  return { locationId: type === EAssetType.LOCATION ? AssetId : AssetLocationId };
}

/** The start to store. One that isn't shown is that with which the form has opened. */
export const getStartToStore = (
  { StartDate }: Pick<WorkOrderCreationValues, 'StartDate'>,
  start: WorkOrderCreationValues,
  settings: Settings | undefined,
) => (hasField('START_DATE', settings) ? StartDate : start.StartDate);

/**
 * The values to store. The order doesn't get what the user entered for another order type that has more fields, and an
 * end that isn't shown follows its start.
 */
export function getShownValues(
  { asset, ...values }: WorkOrderCreationValues,
  start: WorkOrderCreationValues,
  settings: Settings | undefined,
) {
  const keep = (key: string, value: string) => (hasField(key, settings) ? value : '');
  const { assetId = '', locationId = '' } = hasField('ASSET', settings) ? asset : start.asset;
  const StartDate = getStartToStore(values, start, settings);
  return {
    ...values,
    Title: values.Title.trim(),
    WorkTypeId: keep('ORDER_WORK_TYPE', values.WorkTypeId),
    PriorityId: keep('PRIORITY', values.PriorityId),
    Description: keep('DESCRIPTION', values.Description),
    StartDate,
    EndDate: hasField('END_DATE', settings) ? values.EndDate : StartDate + HOUR,
    hasDirectProcessing: values.hasDirectProcessing && settings?.HasDirectProcessing === true,
    extensions: Object.fromEntries(
      Object.entries(values.extensions).filter(
        ([field]) => settings?.ExtensionField?.[getExtensionFieldId('WorkOrder', field)]?.IsVisible,
      ),
    ),
    ...(fieldEditable('ASSET', settings) && { AssetId: assetId, AssetLocationId: locationId }),
  };
}
