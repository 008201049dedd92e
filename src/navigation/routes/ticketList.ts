import { FILTER_TYPES } from '~/schema';
import { assetPicker, type Routes, ticketParts } from './route';

/** The list of all requests, and a request. */
export const ticketListRoutes: Routes = {
  TICKET_LIST: { title: 'TicketList.navHeader', params: { type: FILTER_TYPES.tickets_list } },
  TICKET: { title: 'Ticket.navHeader' },
  IMAGE_LIST: { title: 'ImageList.navHeader', params: { move: 'ORDER', isLocked: true } },
  ...ticketParts,
  ASSET_PICKER_VIEW: { ...assetPicker, params: { move: 'TICKET' } },
  IMAGE_EDITOR: { title: 'ImageEditor.navHeader', params: { move: 'TICKET' } },
  DOCUMENTS: { title: 'Documents.navHeader', params: { move: 'ORDER' } },
  DOCUMENT_VIEWER: { title: 'Document.navHeader', params: { move: 'DOCUMENTS' } },
};
