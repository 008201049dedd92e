import { Api, whereIn } from '~/core/api';
import { createCachedSelector } from '~/core/cachedSelector';
import { distinct } from '~/core/helpers/lists';
import { editRecord, underOneId } from '~/core/helpers/records';
import { orReport } from '~/core/report';
import { createModel, type RootState } from '~/core/store';
import { type AssetRow, queryAssets } from '~/models/assets/assetRows';
import { selectOrderAssetIds } from '~/models/assets/assetSelectors';
import type { RecordOf } from '~/schema';

type Replacement = RecordOf<'DeviceReplacement'>;
export type ReplacementStep = 'Installation' | 'Removal';
export type ReplacedDevice = NonNullable<Replacement['Installation']>;
type AdditionalDevices = NonNullable<ReplacedDevice['AdditionalDevices']>;

interface State {
  byId: Record<string, Replacement>;
  /** The devices that are installed together with the one in the open form. Undefined until they are loaded. */
  additionalDevices?: AssetRow[];
}

const initialState: State = { byId: {} };

/** What technicians have taken out and put in. Each assignment has one record for both. */
export const deviceReplacement = createModel({
  state: initialState,

  reducers: {
    setDeviceReplacement: (state, byId: State['byId']) => ({ ...state, byId }),
    addDeviceReplacement: (state, record: Replacement) => ({
      ...state,
      byId: { ...state.byId, [record.DeviceReplacementId ?? '']: record },
    }),
    setAdditionalDevice: (state, additionalDevices?: AssetRow[]) => ({ ...state, additionalDevices }),
    addAdditionalDevice: (state, row: AssetRow) => ({
      ...state,
      additionalDevices: [...(state.additionalDevices ?? []), row],
    }),
    removeAdditionalDevice: (state, assetId: string) => ({
      ...state,
      additionalDevices: state.additionalDevices?.filter(({ Asset }) => Asset.AssetId !== assetId),
    }),
  },

  effects: dispatch => ({
    async getDeviceReplacement(): Promise<void> {
      const found = await Api.get('DeviceReplacement');
      if (!found) return;
      dispatch.deviceReplacement.setDeviceReplacement(Object.fromEntries(found));
      await dispatch.assets.getAssets(distinct([...found.values()].flatMap(getDeviceIds)));
    },

    /** Shows the stored additional devices in the form, also those whose own records aren't on the device. */
    async addAdditionalDevicesFromState(stored: AdditionalDevices): Promise<void> {
      const ids = stored.map(({ AssetId = '' }) => AssetId);
      const found = ids.length
        ? await queryAssets(whereIn(Api.getTableName('Asset', 'AssetId'), ids))
        : undefined;
      dispatch.deviceReplacement.setAdditionalDevice(
        stored.map(device => found?.get(device.AssetId ?? '') ?? { Asset: device, AssetTexts: {} }),
      );
    },

    /** Stores one half of the selected assignment's replacement. The other half stays as it is. */
    async createUpdateDeviceReplacement(
      { type, data }: { type: ReplacementStep; data: ReplacedDevice },
      state,
    ): Promise<void> {
      const assignmentId = await orReport(state.workOrderSchedulingAssignment.selectedId);
      const write = (id: string) =>
        editRecord('DeviceReplacement', id, held => ({ [type]: { ...held[type], ...data } }), {
          DeviceReplacementId: id,
          WorkOrderId: state.orders.selectedId,
          WorkOrderSchedulingAssignmentId: assignmentId,
        });
      const heldId = selectReplacement(state, assignmentId)?.DeviceReplacementId;
      const stored = await orReport(
        heldId ? write(heldId) : underOneId(`a replacement in ${assignmentId}`, write),
      );
      dispatch.deviceReplacement.addDeviceReplacement(stored);
    },
  }),
});

function getDeviceIds({ Installation, Removal }: Replacement) {
  const more = Installation?.AdditionalDevices ?? [];
  return [Installation?.AssetId, Removal?.AssetId, ...more.map(({ AssetId }) => AssetId)];
}

const selectReplacement = ({ deviceReplacement }: RootState, assignmentId: string) =>
  Object.values(deviceReplacement.byId).find(
    record => record.WorkOrderSchedulingAssignmentId === assignmentId,
  );

/** The device that was taken out or put in for the selected assignment. Undefined until then. */
export function selectReplacedDevice(state: RootState, type: ReplacementStep): ReplacedDevice | undefined {
  const device = selectReplacement(state, state.workOrderSchedulingAssignment.selectedId)?.[type];
  return device?.AssetId ? device : undefined;
}

const noDevices: AssetRow[] = [];

export const selectAdditionalDevices = ({ deviceReplacement }: RootState) =>
  deviceReplacement.additionalDevices ?? noDevices;

/** The ids of all devices that can't be installed: those at work, and those that somebody has put in or taken out. */
export const selectTakenDevices = createCachedSelector(
  state => [state.deviceReplacement.byId, selectOrderAssetIds(state)],
  (records, inOrders) => distinct([...inOrders, ...Object.values(records).flatMap(getDeviceIds)]),
);
