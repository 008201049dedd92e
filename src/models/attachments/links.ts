import { Api, whereIn } from '~/core/api';
import { createCachedSelector } from '~/core/cachedSelector';
import { distinct } from '~/core/helpers/lists';
import { createModel } from '~/core/store';
import { LinkTypes } from '~/schema';
import { selectObjectRelation } from '../orders/objectRelation';

interface Link {
  LinkId?: string;
  Title?: string;
  Url?: string;
}

const initialState: Record<string, Link> = {};

/** Links to web pages that belong to orders. */
export const links = createModel({
  state: initialState,

  reducers: {
    setLinks: (state, links: Record<string, Link>) => ({ ...state, ...links }),
  },

  effects: dispatch => ({
    /** Loads the links of the selected order. */
    async getLinks(_: undefined, state): Promise<void> {
      const relations = selectObjectRelation(state, state.orders.selectedId, LinkTypes.LINK, 'Link');
      const ids = distinct(relations.map(({ ToObjectId }) => ToObjectId));
      const found = await Api.get('Link', whereIn('LinkId', ids));
      if (found) dispatch.links.setLinks(Object.fromEntries(found));
    },
  }),
});

export const selectLinksFromRelations = createCachedSelector(
  (state, objectId: string, linkType: LinkTypes) => [
    state.links,
    selectObjectRelation(state, objectId, linkType),
  ],
  (links, relations) =>
    Object.values(links).filter(({ LinkId }) => relations.some(({ ToObjectId }) => ToObjectId === LinkId)),
);
