import { Api } from '~/core/api';
import { createCachedSelector } from '~/core/cachedSelector';
import { createModel } from '~/core/store';
import type { LinkTypes, PoolName, RecordOf } from '~/schema';

/** By the object from or to which they lead. */
type Relations = Record<string, Record<string, RecordOf<'ObjectRelation'>>>;

const initialState: Relations = {};

/** What an order has to do with others: the ticket it came from, the order that follows, its links. */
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

/** The relations of that type, of those from or to one kind of object if one is named. */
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
