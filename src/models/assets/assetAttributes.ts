/*
 * Keeps the attributes and their groups in the store, each keyed by its id, and joins them on
 * request. The effect reads both pools at once and hands them to the reducer as one new state. The
 * selector then resolves the ids that a group lists into whole attributes with labels.
 */
import { Api } from '~/core/api';
import { createCachedSelector } from '~/core/cachedSelector';
import { getTranslationByDescription } from '~/core/labels';
import { createModel } from '~/core/store';
import type { RecordOf } from '~/schema';

interface State {
  attributes: Record<string, RecordOf<'AssetAttribute'>>;
  groups: Record<string, RecordOf<'AssetAttributeGroup'>>;
}

const initialState: State = { attributes: {}, groups: {} };

/** The attributes that can classify assets. */
export const assetAttributes = createModel({
  state: initialState,

  reducers: {
    setAssetAttributes: (_, loaded: State) => loaded,
  },

  effects: dispatch => ({
    async getAssetAttributes(): Promise<void> {
      const [attributes, groups] = await Promise.all([
        Api.get('AssetAttribute'),
        Api.get('AssetAttributeGroup'),
      ]);
      // If either pool gives no result, the state stays as it was, so attributes and groups are
      // replaced together or not at all.
      if (!attributes || !groups) return;
      dispatch.assetAttributes.setAssetAttributes({
        attributes: Object.fromEntries(attributes),
        groups: Object.fromEntries(groups),
      });
    },
  }),
});

/** A group with its attributes, all with their labels in the app's language. */
export const selectByAttributeGroupId = createCachedSelector(
  (state, groupId: string) => [state.assetAttributes, groupId],
  ({ attributes, groups }, groupId) => {
    const { AssetAttributes = [], Descriptions } = groups[groupId] ?? {};
    // The ids are sorted in a copy, which leaves the array in the store unchanged.
    return {
      Description: getTranslationByDescription(Descriptions),
      Attributes: AssetAttributes.toSorted().flatMap(id => {
        // An id without a loaded attribute is dropped: of ['b', 'a'] with only 'a' loaded, one
        // entry remains.
        const attribute = attributes[id];
        const Description = getTranslationByDescription(attribute?.Descriptions);
        return attribute ? { ...attribute, AssetAttributeId: id, Description } : [];
      }),
    };
  },
);

export type AttributeDefinition = ReturnType<typeof selectByAttributeGroupId>['Attributes'][number];
