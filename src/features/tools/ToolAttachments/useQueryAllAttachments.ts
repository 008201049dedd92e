import { createQueryHook } from '~/hooks/createQueryHook';
import type { RecordOf } from '~/schema';

interface Asked {
  toolId?: string;
  offset?: number;
  limit?: number;
}

/** The office's documents only refer to their file. Documents added on a device contain it. */
type Kinds = {
  [Pool in 'ToolAttachment' | 'Attachment']: RecordOf<Pool> & { businessObject: Pool };
};
export type ToolDocument = Kinds[keyof Kinds];

const createQuery = <Pool extends keyof Kinds>(businessObject: Pool) =>
  createQueryHook({
    query: async ({ toolId = '', offset = 0, limit = 200 }: Asked) => ({
      businessObject,
      selection: 'ObjectId = ?',
      selectionArgs: [toolId],
      limit: `${offset},${limit}`,
    }),
    transformResponse: (answer: Map<string, RecordOf<Pool>>) =>
      Array.from(answer.values(), record => ({ ...record, businessObject })).sort(byId),
  });

const byId = (one: { DocumentId?: string }, other: { DocumentId?: string }) =>
  (one.DocumentId ?? '').localeCompare(other.DocumentId ?? '');

const useQueryToolAttachment = createQuery('ToolAttachment');
const useQueryAttachment = createQuery('Attachment');

/** A tool's documents, those of the office first. */
export function useQueryAllAttachments(asked: Asked) {
  const settings = { skip: !asked.toolId };
  const ofOffice = useQueryToolAttachment(asked, settings);
  const added = useQueryAttachment(asked, settings);
  const ids = new Set(ofOffice.data.map(({ DocumentId }) => DocumentId));
  const data: ToolDocument[] = [
    ...ofOffice.data,
    ...added.data.filter(({ DocumentId }) => !ids.has(DocumentId)),
  ];
  return {
    data,
    isFetching: ofOffice.isFetching || added.isFetching,
    refetch() {
      ofOffice.refetch();
      added.refetch();
    },
  };
}
