import type { RecordOf } from '~/schema';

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
  assetModel: { resetState: Reset };
  assetUpdate: { getAssetUpdate: Load };
  assets: { getWorkOrderAsset: Load; getWorkOrderLocation: Load };
  checklist: { getChecklistBlobs: Load };
  deviceReplacement: { getDeviceReplacement: Load };
  documents: { clear: Load };
  mobileAssetConfiguration: { getMobileAssetConfiguration: Load };
  productConfirmations: { reset: Reset };
  serviceReportSettings: { getServiceReportSettings: Load };
  teamBacklog: { resetState: Reset };
  ticket: { setSelectedId(id: string): void };
  ticketSettings: { getTicketSettings: Load };
  ticketTypes: { getTicketTypes: Load };
  timeConfirmations: { resetState: Reset };
}

/** The same for their slices: `state.ticket?.selectedId` is nothing until the model is there. */
export interface ComingState {
  assets: { byId: Record<string, RecordOf<'Asset'>> };
  /** Of the kind "CHECKLIST" by task and id. */
  checklist: { data: { CHECKLIST?: Record<string, Record<string, unknown>> } };
  ticket: { selectedId: string };
  ticketTypes: Record<string, RecordOf<'TicketType'>>;
  tools: Record<string, { Tool: RecordOf<'Tool'> }>;
}
