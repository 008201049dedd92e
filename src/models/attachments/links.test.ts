import { afterEach, expect, it } from 'vitest';
import { startApp } from '~tests/app';
import { selectObjectRelation } from '../orders/objectRelation';
import { links, selectLinksFromRelations } from './links';

let app: Awaited<ReturnType<typeof startApp>>;
afterEach(() => app.stop());

const relate = (ObjectRelationId: string, LinkType: string, from: string[], to: string[], Deleted = '') => ({
  ObjectRelationId,
  LinkType,
  FromObjectType: from[0],
  FromObjectId: from[1],
  ToObjectType: to[0],
  ToObjectId: to[1],
  ChangeControl: { Deleted },
});

it("loads an order's relations and links", async () => {
  const order = ['WorkOrder', '1'];
  app = await startApp({
    records: {
      ObjectRelation: [
        relate('a', 'LINK', order, ['Link', 'manual']),
        relate('b', 'ORIGIN_OF', ['Ticket', '7'], order),
        relate('c', 'ORIGIN_OF', order, ['WorkOrder', '2']),
        relate('d', 'LINK', order, ['Link', 'deleted'], 'X'),
        relate('e', 'LINK', ['Link', 'deleted'], order, 'X'),
        relate('f', 'LINK', ['WorkOrder', '2'], ['Link', 'other']),
      ],
      Link: ['manual', 'deleted', 'other'].map(LinkId => ({ LinkId, Title: LinkId })),
    },
  });
  const { dispatch, getState } = app.store;
  await dispatch.objectRelation.getObjectRelation('1');
  const origins = selectObjectRelation(getState(), '1', 'ORIGIN_OF', 'Ticket');
  expect(origins.map(({ ObjectRelationId }) => ObjectRelationId)).toEqual(['b']);

  const orders = { ...getState().orders, byId: {}, selectedId: '1' };
  await links.effects(dispatch).getLinks(undefined, { ...getState(), orders });
  expect(selectLinksFromRelations(getState(), '1', 'LINK')).toEqual([{ LinkId: 'manual', Title: 'manual' }]);
  expect(Object.keys(getState().links)).toEqual(['manual']);
  expect(selectObjectRelation(getState(), 'never loaded', 'LINK')).toEqual([]);
});
