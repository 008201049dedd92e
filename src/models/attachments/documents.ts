import { Api } from '~/core/api';
import { createModel, type RootState, store } from '~/core/store';
import type { RecordOf } from '~/schema';
import { deleteDocumentFiles } from './documentFiles';

/** The pools with the documents of orders, tickets and assets. Their files lie in blob containers of the same names. */
export type DocumentContainer = 'WorkOrderAttachment' | 'TicketAttachment' | 'AssetAttachment';

/** A file that the office has added to an order, a ticket or an asset, such as a manual. */
export type StoredDocument = RecordOf<DocumentContainer>;

interface DocumentOwner {
  container: DocumentContainer;
  /** The id of the order, ticket or asset. */
  objectId: string;
}

interface State {
  /** By the ids of their owners. */
  byId: { [Container in DocumentContainer]: Record<string, Record<string, StoredDocument>> };
  /** The document that is open in the viewer. */
  selectedId: string;
}

const initialState: State = {
  byId: { WorkOrderAttachment: {}, TicketAttachment: {}, AssetAttachment: {} },
  selectedId: '',
};

/** The documents of what was opened. Their files are fetched when the user opens them. */
export const documents = createModel({
  state: initialState,

  reducers: {
    setDocuments: (state, byId: State['byId']) => ({ ...state, byId }),
    setSelectedId: (state, selectedId: string) => ({ ...state, selectedId }),
  },

  effects: dispatch => ({
    async getDocuments({ container, objectId }: DocumentOwner): Promise<void> {
      const found = objectId
        ? await Api.get(container, { selection: 'ObjectId = ?', selectionArgs: [objectId] })
        : undefined;
      if (!found) return;
      const { byId } = store.getState().documents;
      const own = Object.fromEntries(found);
      dispatch.documents.setDocuments({ ...byId, [container]: { ...byId[container], [objectId]: own } });
    },

    /** Deletes the files of a finished order from the device, except those that another order here may need. */
    clear: (orderId: string): Promise<void> => deleteDocumentFiles(orderId),
  }),
});

const none: Record<string, StoredDocument> = {};

export const selectDocuments = ({ documents }: RootState, { container, objectId }: DocumentOwner) =>
  documents.byId[container][objectId] ?? none;
