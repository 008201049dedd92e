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

/** Whether a relation is one of this order, and not of a ticket with the same id. */
export const isOfOrder = (
  orderId: string,
  { FromObjectId, FromObjectType, ToObjectId, ToObjectType }: RecordOf<'ObjectRelation'>,
) =>
  (FromObjectId === orderId && FromObjectType !== 'Ticket') ||
  (ToObjectId === orderId && ToObjectType !== 'Ticket');

/** The order's relations of this type. With `objectType` only those from or to this kind of object. */
export const selectObjectRelation = createCachedSelector(
  (state, orderId: string, linkType: LinkTypes, objectType?: PoolName) => [
    state.objectRelation[orderId],
    orderId,
    linkType,
    objectType,
  ],
  (relations = {}, orderId, linkType, objectType) =>
    Object.values(relations).filter(
      relation =>
        relation.LinkType === linkType &&
        isOfOrder(orderId, relation) &&
        (!objectType || [relation.FromObjectType, relation.ToObjectType].includes(objectType)),
    ),
);
