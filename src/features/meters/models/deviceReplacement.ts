import { Api, type Change, changeOf, isOwn, orThrow, save, timeAfter, whereIn } from '~/core/api';
import { createCachedSelector } from '~/core/cachedSelector';
import { distinct, groupBy } from '~/core/helpers/lists';
import { orReport } from '~/core/report';
import { createModel, type RootState, store } from '~/core/store';
import type { UploadFile } from '~/kit/media/uploadFiles';
import { type AssetRow, queryAssets } from '~/models/assets/assetRows';
import { selectOrderAssetIds } from '~/models/assets/assetSelectors';
import { toAssetChange } from '~/models/assets/assetUpdate';
import { selectChangeOwners, toAsset, type UpdatedFields } from '~/models/assets/pendingChanges';
import { UtilsManager } from '~/platform';
import { joinRecords, type RecordOf } from '~/schema';
import { toDevicePictureChanges } from './devicePictures';

type Replacement = RecordOf<'DeviceReplacement'>;
export type ReplacementStep = 'Installation' | 'Removal';
export type ReplacedDevice = NonNullable<Replacement['Installation']>;
type AdditionalDevices = NonNullable<ReplacedDevice['AdditionalDevices']>;

/** What the form for a removed or installed device stores. */
interface DeviceSave {
  type: ReplacementStep;
  data: ReplacedDevice;
  /** New values for fields of the device itself, such as its location. */
  details?: UpdatedFields;
  /** All pictures in the form, and the files that the user has taken out. */
  images?: UploadFile[];
  removed?: UploadFile[];
}

interface State {
  byId: Record<string, Replacement>;
  /** The devices that are installed together with the one in the open form. Undefined until they are loaded. */
  additionalDevices?: AssetRow[];
}

const initialState: State = { byId: {} };

/**
 * What technicians have taken out and put in. Everybody has one record for both halves of an assignment's replacement, and
 * the selectors read them as one.
 */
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

    /**
     * Stores one half of the selected assignment's replacement, with the details and pictures of its device. The other half
     * stays as it is.
     */
    async createUpdateDeviceReplacement(device: DeviceSave, state): Promise<void> {
      await orReport(toDeviceChanges(device, state).then(save));
    },
  }),
});

async function toDeviceChanges(
  { type, data, details = [], images = [], removed = [] }: DeviceSave,
  state: RootState,
): Promise<Change[]> {
  const assignmentId = await orThrow(state.workOrderSchedulingAssignment.selectedId);
  const own = recordsOf(state, assignmentId).find(isOwn);
  const id = own?.DeviceReplacementId || (await UtilsManager.generateUUID());
  const replaced = selectReplacements(state).get(assignmentId)?.[type];
  const { AssetId = '' } = data;
  return [
    changeOf(
      'DeviceReplacement',
      id,
      { [type]: { ...replaced, ...data, TimeStamp: timeAfter(replaced?.TimeStamp) } },
      {
        DeviceReplacementId: id,
        WorkOrderId: state.orders.selectedId,
        WorkOrderSchedulingAssignmentId: assignmentId,
      },
      store.dispatch.deviceReplacement.addDeviceReplacement,
    ),
    ...(details.length
      ? [await toAssetChange(toAsset(AssetId), selectChangeOwners(state, false), details)]
      : []),
    ...(await toDevicePictureChanges(AssetId, images, removed, state)),
  ];
}

function getDeviceIds({ Installation, Removal }: Replacement) {
  const more = Installation?.AdditionalDevices ?? [];
  return [Installation?.AssetId, Removal?.AssetId, ...more.map(({ AssetId }) => AssetId)];
}

const recordsOf = ({ deviceReplacement }: RootState, assignmentId: string) =>
  Object.values(deviceReplacement.byId).filter(
    record => record.WorkOrderSchedulingAssignmentId === assignmentId,
  );

/** The replacements by assignment. */
const selectReplacements = createCachedSelector(
  state => [state.deviceReplacement.byId],
  records => {
    const groups = groupBy(Object.values(records), record => record.WorkOrderSchedulingAssignmentId);
    return new Map([...groups].map(([id, group]) => [id, joinRecords('DeviceReplacement', group)]));
  },
);

/** The device that was taken out or put in for the selected assignment. Undefined until then. */
export function selectReplacedDevice(state: RootState, type: ReplacementStep): ReplacedDevice | undefined {
  const device = selectReplacements(state).get(state.workOrderSchedulingAssignment.selectedId)?.[type];
  return device?.AssetId ? device : undefined;
}

const noDevices: AssetRow[] = [];

export const selectAdditionalDevices = ({ deviceReplacement }: RootState) =>
  deviceReplacement.additionalDevices ?? noDevices;

/** The ids of all devices that can't be installed: those at work, and those that somebody has put in or taken out. */
export const selectTakenDevices = createCachedSelector(
  state => [selectReplacements(state), selectOrderAssetIds(state)],
  (replacements, inOrders) =>
    distinct([...inOrders, ...[...replacements.values()].flatMap(found => getDeviceIds(found ?? {}))]),
);
