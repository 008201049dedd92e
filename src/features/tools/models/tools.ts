import { Api, type JoinedRow, whereIn } from '~/core/api';
import { getPicture } from '~/core/blobs';
import { createCachedSelector, emptyRecord } from '~/core/cachedSelector';
import { createBlobKey, getFullBase64 } from '~/core/helpers/files';
import { distinct, mapValues } from '~/core/helpers/lists';
import { getTranslationByDescription } from '~/core/labels';
import { createModel, type RootState, store } from '~/core/store';
import { selectCurrentWosa, selectWosaGroupIds } from '~/models/orders/workOrderSchedulingAssignment';
import { readWosaRecords } from '~/models/orders/wosaRecords';

/** A tool with its address. The open order's tools also have a picture, as a data URL. It is empty if there is none. */
export interface ToolEntry extends JoinedRow<'Tool' | 'Address'> {
  Avatar?: string;
}
type Tools = Record<string, ToolEntry>;

const initialState: Tools = {};

/** Tools by id. The tools of opened orders are loaded first, and all others when the form for times opens. */
export const tools = createModel({
  state: initialState,

  reducers: {
    /** Keeps the pictures that are already loaded. */
    setTools: (state, tools: Tools) =>
      mapValues(tools, (tool, id) => ({ ...tool, Avatar: tool.Avatar ?? state[id]?.Avatar })),
    setAvatar: (state, { id, Avatar }: { id: string; Avatar: string }) =>
      state[id] ? { ...state, [id]: { ...state[id], Avatar } } : state,
  },

  effects: dispatch => ({
    /**
     * Reads the tools that the open order plans or has booked. Doesn't wait for their pictures: these may have to be
     * downloaded, and work goes on without them.
     */
    async getTools(_: undefined, state): Promise<void> {
      const ids = await findOwnTools(state);
      const found = ids.length ? await readTools(ids) : {};
      if (!found) return;
      const others = Object.entries(store.getState().tools).filter(([id]) => !ids.includes(id));
      dispatch.tools.setTools({ ...Object.fromEntries(others), ...found });
      for (const id of Object.keys(found))
        readAvatar(id).then(Avatar => dispatch.tools.setAvatar({ id, Avatar }));
    },

    async getAllTools(): Promise<void> {
      const found = await readTools();
      if (found) dispatch.tools.setTools(found);
    },
  }),
});

/** Times can be booked on tools that the order doesn't plan. */
async function findOwnTools(state: RootState): Promise<string[]> {
  const times = await readWosaRecords('TimeConfirmation', selectWosaGroupIds(state));
  const booked = Object.values(times ?? {}).flatMap(ofAssignment => Object.values(ofAssignment));
  return distinct([...(selectCurrentWosa(state).ToolIds ?? []), ...booked.map(({ ToolId }) => ToolId)]);
}

async function readTools(ids?: string[]): Promise<Tools | undefined> {
  const address = Api.getTableName('Address');
  const found = await Api.get('Tool', {
    ...(ids && whereIn('ToolId', ids)),
    joins: [
      `LEFT JOIN ${address} ON ${Api.getTableName('Address', 'AddressId')} = ${Api.getTableName('Tool', 'AddressId')}`,
    ],
    relevantPoolJoins: ['Tool', 'Address'],
  });
  return found && Object.fromEntries(found);
}

async function readAvatar(id: string): Promise<string> {
  const blob = await getPicture(createBlobKey('Default', 'image.png', `TOOL/${id}/tool_picture`));
  return getFullBase64(blob?.base64Data ?? '', blob?.mimeType || 'image/png');
}

export const selectTool = ({ tools }: RootState, id?: string | null): Partial<ToolEntry> =>
  tools[id ?? ''] ?? emptyRecord;

/** The title of a tool, or its id if the title is missing or the tool isn't loaded. */
export const selectToolTitle = (state: RootState, id: string): string =>
  getTranslationByDescription(selectTool(state, id).Tool?.Title) || id;

/** The loaded tools that the selected assignment plans. */
export const selectWosaTools = createCachedSelector(
  state => [state.tools, selectCurrentWosa(state).ToolIds],
  (tools, ids = []) => Object.values(tools).filter(({ Tool }) => ids.includes(Tool.ToolId ?? '')),
);

export const selectTotalTools = (state: RootState) => selectWosaTools(state).length;

/** All tools with one of the tags chosen in the filter. The list itself applies the search text. */
export const selectToolsList = createCachedSelector(
  state => [state.tools, state.filters.activeFilters.tools.filters.Tags],
  (tools, tags) =>
    Object.values(tools).filter(
      ({ Tool }) => !Array.isArray(tags) || !tags.length || Tool.Tags?.some(tag => tags.includes(tag)),
    ),
);
