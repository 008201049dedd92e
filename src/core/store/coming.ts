import type { RecordOf } from '~/schema';

type Load = () => Promise<void>;
type Reset = () => void;

/**
 * What the core calls in models that are not registered yet. Until they are, `dispatch` has them as optional, and
 * `dispatch.time?.syncTime()` passes them over. Once a model stands in `src/app/models.ts`, its own types count and
 * its line here can go, with the question marks.
 */
export interface ComingModels {
  assetAttributes: { getAssetAttributes: Load };
  assetCategory: { getAssetCategory: Load };
  assetModel: { resetState: Reset };
  assetUpdate: { getAssetUpdate: Load };
  assets: { getWorkOrderAsset: Load; getWorkOrderLocation: Load };
  checklist: { getChecklistBlobs: Load };
  comments: { resetState: Reset };
  deviceReplacement: { getDeviceReplacement: Load };
  filters: { getDefaultOrderFilters: Load };
  followUpTaskTypes: { getFollowUpTaskTypes: Load };
  mobileAssetConfiguration: { getMobileAssetConfiguration: Load };
  orders: { reset: Reset; uploadLocalWorkOrders: Load; getOrders: Load };
  productConfirmations: { reset: Reset };
  serviceReportSettings: { getServiceReportSettings: Load };
  status: { getStatus: Load };
  statusTypes: { getStatusTypes: Load };
  tasks: { getTasks: Load };
  teamBacklog: { resetState: Reset };
  ticketSettings: { getTicketSettings: Load };
  ticketTypes: { getTicketTypes: Load };
  time: { syncTime(): Promise<boolean> };
  timeConfirmations: { resetState: Reset };
  workOrderSchedulingAssignment: { getWorkOrderSchedulingAssignments: Load };
}

/** The same for their slices: `state.orders?.byId` is nothing until the model is there. */
export interface ComingState {
  orders: { byId: Record<string, RecordOf<'WorkOrder'>>; selectedId: string };
  workOrderSchedulingAssignment: {
    byId: Record<string, RecordOf<'WorkOrderSchedulingAssignment'>>;
    selectedId: string;
  };
}
