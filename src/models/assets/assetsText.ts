import { Api, whereIn } from '~/core/api';
import { emptyRecord } from '~/core/cachedSelector';
import { distinct } from '~/core/helpers/lists';
import { createModel, type RootState } from '~/core/store';
import { getLanguage } from '~/i18n';
import type { RecordOf } from '~/schema';

type AssetText = RecordOf<'AssetTexts'>;
type Texts = Record<string, AssetText>;

const initialState: Texts = {};

/** The titles and texts of assets, by asset and language: "PUMP-3~EN". */
export const assetsText = createModel({
  state: initialState,

  reducers: {
    setAssetsTexts: (state, texts: Texts) => ({ ...state, ...texts }),
  },

  effects: dispatch => ({
    /** Loads the texts in the app's language. Also for assets whose texts the store has only in another language. */
    async getAssetsTexts(ids: string[], { assetsText }): Promise<void> {
      const held = Object.values(assetsText).map(({ AssetId = '' }) => AssetId);
      const foreign = held.filter(id => !assetsText[getKey(id)]);
      const found = await readTexts(distinct([...ids, ...foreign]));
      dispatch.assetsText.setAssetsTexts(found);
    },

    async getAssetsTextForId(id: string): Promise<AssetText | undefined> {
      const found = await readTexts([id]);
      dispatch.assetsText.setAssetsTexts(found);
      return Object.values(found)[0];
    },
  }),
});

const getKey = (assetId: string) => `${assetId}~${getLanguage()}`;

async function readTexts(ids: string[]): Promise<Texts> {
  if (!ids.length) return {};
  const { selection, selectionArgs } = whereIn('AssetId', ids);
  const found = await Api.get('AssetTexts', {
    selection: `${selection} AND Language = ?`,
    selectionArgs: [...selectionArgs, getLanguage()],
  });
  return Object.fromEntries(found ?? []);
}

/** The texts of an asset in the app's language. */
export const findAssetText = (texts: Texts, assetId: string): AssetText =>
  texts[getKey(assetId)] ?? emptyRecord;

export const selectAssetText = ({ assetsText }: RootState, assetId = '') =>
  findAssetText(assetsText, assetId);
