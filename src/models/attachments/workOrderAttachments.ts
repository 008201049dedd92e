import { createModel } from '~/core/store';
import { selectWosaGroupIds } from '../orders/workOrderSchedulingAssignment';
import { readWosaRecords, type WosaRecords } from '../orders/wosaRecords';

type Attachments = WosaRecords<'WorkOrderAttachment'>;

const initialState: Attachments = {};

/** The documents that the office has added to the opened assignments. */
export const workOrderAttachments = createModel({
  state: initialState,

  reducers: {
    setAttachments: (state, attachments: Attachments) => ({ ...state, ...attachments }),
  },

  effects: dispatch => ({
    async getWorkOrderAttachments(_: undefined, state): Promise<void> {
      const found = await readWosaRecords('WorkOrderAttachment', selectWosaGroupIds(state));
      if (found) dispatch.workOrderAttachments.setAttachments(found);
    },
  }),
});
