/*
 * Provides the pictures and the manual as blobs, along with the records that describe the
 * attachments. Imports with `?inline` arrive as data URLs, which `blob` splits into MIME type and
 * content. A description and its file agree in three values: the pool is the container,
 * `BlobReference` is the path and `DocumentId` is the file name.
 */
import type { RecordOf } from '~/schema';
import type { Records } from '../cloud';
import jonas from './files/jonas.png?inline';
import leakFinder from './files/leak-finder.png?inline';
import lena from './files/lena.png?inline';
import logo from './files/logo.png?inline';
import manual from './files/pump-manual.pdf?inline';
import { orderId } from './jobs';
import { JONAS, LENA, NORTH } from './people';

/**
 * From `data:image/png;base64,` and the content after it, the two groups take `image/png` and the
 * content. A URL of another form raises no error but leaves both empty.
 */
const blob = (containername: string, path: string, filename: string, dataUrl: string) => {
  const [, mimeType = '', base64Data = ''] = dataUrl.match(/^data:(.*);base64,(.*)$/) ?? [];
  return { containername, path, filename, mimeType, base64Data };
};

/**
 * One file may serve several documents, each with an entry under its own name. The description of
 * `DOC-PAST` is in histories.ts.
 */
export const files = [
  blob('Default', `USER/${LENA}/profile_picture`, 'image.png', lena),
  blob('Default', `USER/${JONAS}/profile_picture`, 'image.png', jonas),
  blob('Default', 'TOOL/LEAK-FINDER/tool_picture', 'image.png', leakFinder),
  blob('Default', 'SERVICE_REPORT/DEFAULT', 'logo.png', logo),
  blob('WorkOrderAttachment', 'manuals', 'DOC-ORDER', manual),
  blob('WorkOrderAttachment', 'manuals', 'DOC-PAST', manual),
  blob('AssetAttachment', 'manuals', 'DOC-ASSET', manual),
  blob('AssetAttachment', 'manuals', 'DOC-ASSET-PHOTO', leakFinder),
  blob('TicketAttachment', 'manuals', 'DOC-REQUEST', manual),
  blob('ToolAttachment', 'manuals', 'DOC-TOOL', leakFinder),
  blob('ToolAttachment', 'manuals', 'DOC-TOOL-USE', manual),
];

/**
 * The MIME type follows from the extension, so the two can't disagree. The pools of orders,
 * requests and tools use this shape as well.
 */
const describe = (
  DocumentId: string,
  ObjectType: string,
  ObjectId: string,
  Description: string,
  Extension: 'pdf' | 'png',
): RecordOf<'AssetAttachment'> => ({
  DocumentId,
  ObjectType,
  ObjectId,
  Description,
  DocumentType: 'MANUAL',
  BlobReference: 'manuals',
  MetaInformation: { Extension, MimeType: Extension === 'pdf' ? 'application/pdf' : 'image/png' },
});

export const documents: Records = {
  WorkOrderAttachment: [
    {
      ...describe('DOC-ORDER', 'WorkOrder', orderId(4711), 'Replacing the shaft seal', 'pdf'),
      OrganizationId: NORTH,
    },
  ],
  AssetAttachment: [
    describe('DOC-ASSET', 'Asset', 'TH-PUMP-3', 'Manual of the pump', 'pdf'),
    describe('DOC-ASSET-PHOTO', 'Asset', 'TH-PUMP-3', 'The right leak finder', 'png'),
    // Its file got lost.
    describe('DOC-LOST', 'Asset', 'TH-PUMP-3', 'Spare parts of the pump', 'pdf'),
  ],
  TicketAttachment: [describe('DOC-REQUEST', 'Ticket', 'REQUEST-1', 'How to replace the seal', 'pdf')],
  ToolAttachment: [
    describe('DOC-TOOL', 'Tool', 'LEAK-FINDER', 'The keys of the leak finder', 'png'),
    describe('DOC-TOOL-USE', 'Tool', 'LEAK-FINDER', 'Finding leaks in pumps', 'pdf'),
  ],
};
