import { Api, whereIn } from '~/core/api';
import { createCachedSelector, emptyRecord } from '~/core/cachedSelector';
import { distinct } from '~/core/helpers/lists';
import { canPerformAction, selectUserPermissions } from '~/core/permissions';
import { createModel, type RootState, store } from '~/core/store';
import { AssetDetailsFields, EPERMISSION_LEVEL, EPERMISSIONS_MOBILE, type RecordOf } from '~/schema';
import { findOrdersInWork } from '../orders/inWork/ordersInWork';
import { type FlagPath, getSettingsByPath, type SettingAt } from './settingsPath';

type Settings = RecordOf<'WorkOrderSettings'>;

const initialState: Record<string, Settings> = {};

/** The app's settings for orders, by order type and organisation. The store has those of the user's organisations. */
export const workOrderSettings = createModel({
  state: initialState,

  reducers: {
    setWorkOrderSettings: (_, settings: Record<string, Settings>) => settings,
  },

  effects: dispatch => ({
    async getWorkOrderSettings(_: undefined, { app }): Promise<void> {
      const found = await Api.get('WorkOrderSettings');
      if (!found) return;

      const { MainOrganizationId = '', Organizations = [] } = app.user;
      const isOwn = (id: string) => id === MainOrganizationId || Organizations.includes(id);
      const own = [...found].filter(([, settings]) => settings.Organizations?.some(isOwn));
      if (!own.length) dispatch.appError.setError({ key: 'MissingWorkOrderSettings' });
      const settings = Object.fromEntries(own);
      dispatch.workOrderSettings.setWorkOrderSettings({ ...(await keepForWork(settings)), ...settings });
    },
  }),
});

/**
 * The office can take the type of an order in work out of the settings. Then the earlier settings stay for this order alone, under
 * its id.
 */
async function keepForWork(settings: Record<string, Settings>): Promise<Record<string, Settings>> {
  const orders = await Api.getOrThrow('WorkOrder', whereIn('OrderId', await findOrdersInWork()));
  const earlier = store.getState().workOrderSettings;
  const kept = Array.from(orders.values(), (order): [string, Settings | undefined] => [
    order.OrderId ?? '',
    findOrderSettings(settings, order) ? undefined : findOrderSettings(earlier, order),
  ]);
  return Object.fromEntries(
    kept.flatMap(([id, found]) => (found ? [[id, { ...found, RelevantOrderTypes: [] }]] : [])),
  );
}

/**
 * The value at a path of an order's settings, such as "Comment.Types". Without an id this is the selected order. In the
 * asset browser, which has no order, `byPermission` uses the user's permissions instead.
 *
 * An order without matching settings answers an empty record at every path, so read booleans with `isOn`.
 */
export function selectSettings<Path extends string = ''>(
  state: RootState,
  path = '' as Path,
  orderId = '',
  byPermission = false,
): SettingAt<Settings, Path> {
  const settings = byPermission ? selectSettingsByPermission(state) : findSettings(state, orderId);
  return settings ? getSettingsByPath(settings, path) : (emptyRecord as SettingAt<Settings, Path>);
}

/** Whether a boolean of the order's settings is true: `isOn(state, 'Comment.IsVisible')`. See `selectSettings`. */
export const isOn = (
  state: RootState,
  path: FlagPath<Settings>,
  orderId?: string,
  byPermission?: boolean,
): boolean => selectSettings<string>(state, path, orderId, byPermission) === true;

function findSettings({ orders, workOrderSettings }: RootState, orderId: string) {
  const order = orders.byId[orderId || orders.selectedId];
  return order && findOrderSettings(workOrderSettings, order);
}

/** The first settings for the order's type and organisation. */
export const findOrderSettings = (
  settings: Record<string, Settings>,
  { OrderId = '', OrderTypeId = '', OrganizationId = '' }: RecordOf<'WorkOrder'>,
) =>
  Object.values(settings).find(
    ({ RelevantOrderTypes, Organizations }) =>
      RelevantOrderTypes?.includes(OrderTypeId) && Organizations?.includes(OrganizationId),
  ) ?? settings[OrderId];

/** The order types for which there are settings. The app shows only orders of these types. */
export const getRelevantOrderTypes = (settings: Record<string, Settings>): string[] =>
  distinct(Object.values(settings).flatMap(({ RelevantOrderTypes }) => RelevantOrderTypes ?? []));

/** The user's permissions for all assets, in the form of work-order settings. */
export function getSettingsByPermission(): Settings {
  const IsVisible = canPerformAction(EPERMISSIONS_MOBILE.ASSET_BROWSER, EPERMISSION_LEVEL.READ);
  const IsEditable = canPerformAction(EPERMISSIONS_MOBILE.ASSET_BROWSER, EPERMISSION_LEVEL.WRITE);
  const optional = { IsVisible, IsMandatory: false };
  return {
    Asset: {
      IsVisible,
      Address: { ...optional, IsEditable },
      AssetHistory: { IsVisible },
      Classifications: { ...optional, IsEditable, MandatoryForStatuses: [] },
      Description: { ...optional, IsEditable },
      Details: {
        IsVisible,
        Fields: Object.values(AssetDetailsFields).map(Key => ({ Key, IsEditable, IsVisible, StatusKey: '' })),
      },
      Documents: { IsVisible },
      ManufacturerDetails: { IsEditable, IsVisible },
      MeasuringDocument: { ...optional, HasTicketCreation: IsEditable, MandatoryForStatuses: [] },
      IsAssetList: false,
      IsAssetListCheckEnabled: false,
    },
  };
}

const selectSettingsByPermission = createCachedSelector(
  state => [selectUserPermissions(state)],
  _permissions => getSettingsByPermission(),
);

/** Whether users may create further orders while they work on an order of this type. */
export const selectCanCreateOrder = ({ workOrderSettings }: RootState, orderType: string) =>
  Object.values(workOrderSettings).some(
    ({ RelevantOrderTypes, WorkOrderCreation }) =>
      RelevantOrderTypes?.includes(orderType) && WorkOrderCreation?.IsVisible,
  );
