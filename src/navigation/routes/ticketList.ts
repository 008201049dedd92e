import { FILTER_TYPES } from '~/schema';
import { assetPicker, type Routes, ticketParts } from './route';

/** The list of all requests, and a request. */
export const ticketListRoutes: Routes = {
  TICKET_LIST: { params: { type: FILTER_TYPES.tickets_list } },
  TICKET: {},
  IMAGE_LIST: { params: { move: 'ORDER', isLocked: true } },
  ...ticketParts,
  ASSET_PICKER_VIEW: { ...assetPicker, params: { move: 'TICKET' } },
  IMAGE_EDITOR: { params: { move: 'TICKET' } },
  DOCUMENTS: { params: { move: 'ORDER' } },
  DOCUMENT_VIEWER: { params: { move: 'DOCUMENTS' } },
};
