import { DocumentViewerScreen } from './DocumentViewerScreen';

interface ShownDocument {
  /** The content as a data URL. */
  source: string;
  /** "pdf" for a PDF file; everything else is shown as a picture. */
  extension: string;
}

declare module '~/routing/RouteParams' {
  interface RouteParams {
    DOCUMENT_VIEWER: ShownDocument;
    DOCUMENT_VIEWER_TOOL_ATTACHMENT: ShownDocument;
  }
}

/** The screens of this feature, by their routes. */
export const documentScreens = {
  DOCUMENT_VIEWER: DocumentViewerScreen,
  DOCUMENT_VIEWER_TOOL_ATTACHMENT: DocumentViewerScreen,
};
