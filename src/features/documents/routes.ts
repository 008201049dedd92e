import { type DocumentContainer, selectDocuments } from '~/models/attachments/documents';
import { isOn } from '~/models/settings/workOrderSettings';
import { assetCards } from '../assets/rules/places';
import { detailsCards } from '../orders/rules/places';
import { AssetDocumentsCard, OrderDocumentsCard } from './cards';
import { DocumentsScreen } from './DocumentsScreen';
import { DocumentViewerScreen } from './DocumentViewerScreen';

interface ShownDocument {
  /** Marks the document in its list. */
  documentId?: string;
  /** The content as a data URL. */
  source: string;
  /** "pdf" for a PDF file; everything else is shown as a picture. */
  extension: string;
  /** Called when the content can be seen. */
  onReadable?: () => void;
  onUnreadable?: () => void;
}

declare module '~/routing/RouteParams' {
  interface RouteParams {
    DOCUMENTS: { container: DocumentContainer; objectId: string };
    DOCUMENT_VIEWER: ShownDocument;
    DOCUMENT_VIEWER_TOOL_ATTACHMENT: ShownDocument;
  }
}

/** The screens of this feature, by their routes. */
export const documentScreens = {
  DOCUMENTS: DocumentsScreen,
  DOCUMENT_VIEWER: DocumentViewerScreen,
  DOCUMENT_VIEWER_TOOL_ATTACHMENT: DocumentViewerScreen,
};

detailsCards.register({
  DocumentsCard: { isShown: () => true, Card: OrderDocumentsCard },
});

assetCards.register({
  Documents: {
    isShown: (state, { assetId, isAssetBrowser }) =>
      isOn(state, 'Asset.Documents.IsVisible', undefined, isAssetBrowser) &&
      Object.keys(selectDocuments(state, { container: 'AssetAttachment', objectId: assetId })).length > 0,
    Card: AssetDocumentsCard,
  },
});
