import type { PoolName, RecordOf } from '~/schema';

type Load = () => Promise<void>;
type Reset = () => void;

/**
 * What the core calls in models that are not registered yet. Until they are, `dispatch` has them as optional, and
 * `dispatch.ticket?.setSelectedId('')` passes them over. Once a model stands in `src/app/models.ts`, its own types
 * count and its line here can go, with the question marks.
 */
export interface ComingModels {
  assetAttributes: { getAssetAttributes: Load };
  assetCategory: { getAssetCategory: Load };
  assetModel: { getAssetModelData(assetIds: string[]): Promise<void> };
  assetUpdate: { getAssetUpdate: Load; getAssetUpdateById(assetId: string): Promise<void> };
  checklist: { getChecklistBlobs: Load; getChecklists: Load };
  checklistData: { getChecklistData: Load };
  componentExchange: { getComponentExchange: Load };
  deviceReplacement: { getDeviceReplacement: Load };
  documents: {
    clear: Load;
    getDocuments(of: { container: PoolName; objectId: string }): Promise<void>;
    /** Which one is open in the viewer. */
    setSelectedId(id: string): void;
  };
  measuringDefinitions: { getMeasuringDefinitions(assetIds: string[]): Promise<void> };
  mobileAssetConfiguration: { getMobileAssetConfiguration: Load };
  productConfirmations: { getProductConfirmations: Load };
  serviceReportSettings: { getServiceReportSettings: Load };
  smartForm: { getOrderSmartForm: Load };
  teamBacklog: {
    getBacklog(page: number | ''): Promise<void>;
    /** Fetches anew what is held, and nothing before the first page was asked for. */
    reload: Load;
    reset: Reset;
  };
  ticket: { setSelectedId(id: string): void };
  ticketSettings: { getTicketSettings: Load };
  ticketTypes: { getTicketTypes: Load };
}

/** The same for their slices: `state.ticket?.selectedId` is nothing until the model is there. */
export interface ComingState {
  /** Of the kind "CHECKLIST" by task and id. */
  checklist: { data: { CHECKLIST?: Record<string, Record<string, unknown>> } };
  ticket: { selectedId: string };
  ticketSettings: Record<string, RecordOf<'TicketSettings'>>;
  ticketTypes: Record<string, RecordOf<'TicketType'>>;
}
