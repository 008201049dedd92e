import { Api, whereIn } from '~/core/api';
import { emptyRecord } from '~/core/cachedSelector';
import { distinct } from '~/core/helpers/lists';
import { createModel, type RootState } from '~/core/store';
import { getLanguage } from '~/i18n';
import type { RecordOf } from '~/schema';

type AssetText = RecordOf<'AssetTexts'>;
type Texts = Record<string, AssetText>;

const initialState: Texts = {};

/** What assets are called, by their ids and the language: "PUMP-3~EN". */
export const assetsText = createModel({
  state: initialState,

  reducers: {
    setAssetsTexts: (state, texts: Texts) => ({ ...state, ...texts }),
  },

  effects: dispatch => ({
    /** Reads them in the language of the app, and with them those that are only held in another one. */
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

/** The title and text of an asset in the language of the app. */
export const findAssetText = (texts: Texts, assetId: string): AssetText =>
  texts[getKey(assetId)] ?? emptyRecord;

export const selectAssetText = ({ assetsText }: RootState, assetId = '') =>
  findAssetText(assetsText, assetId);
