import { Api } from '~/core/api';
import { createCachedSelector } from '~/core/cachedSelector';
import { createModel } from '~/core/store';
import type { LinkTypes, PoolName, RecordOf } from '~/schema';

/** Relations by the id of the order for which they were loaded. */
type Relations = Record<string, Record<string, RecordOf<'ObjectRelation'>>>;

const initialState: Relations = {};

/** The relations of an order: the ticket from which it was created, follow-up orders and links. */
export const objectRelation = createModel({
  state: initialState,

  reducers: {
    setObjectRelation: (state, relations: Relations) => ({ ...state, ...relations }),
  },

  effects: dispatch => ({
    async getObjectRelation(id: string): Promise<void> {
      const found = await Api.get('ObjectRelation', {
        selection: 'FromObjectId = ? OR ToObjectId = ?',
        selectionArgs: [id, id],
      });
      if (found) dispatch.objectRelation.setObjectRelation({ [id]: Object.fromEntries(found) });
    },
  }),
});

/** The relations of this type. With `objectType` only those from or to this kind of object. */
export const selectObjectRelation = createCachedSelector(
  (state, id: string, linkType: LinkTypes, objectType?: PoolName) => [
    state.objectRelation[id],
    linkType,
    objectType,
  ],
  (relations = {}, linkType, objectType) =>
    Object.values(relations).filter(
      ({ LinkType, FromObjectType, ToObjectType }) =>
        LinkType === linkType && (!objectType || [FromObjectType, ToObjectType].includes(objectType)),
    ),
);
