import { Api } from '~/core/api';
import { createCachedSelector } from '~/core/cachedSelector';
import { createModel, type RootState } from '~/core/store';
import { openLink } from '~/device/links';
import type { RecordOf } from '~/schema';
import { extensionFieldEnumIds } from './extensionFieldValues';

interface State {
  gisLink?: RecordOf<'GISLink'>;
}

const initialState: State = {};

/** The template of the links that show an asset in the customer's geographic information system. */
export const gisLink = createModel({
  state: initialState,

  reducers: {
    setGisLink: (_, records: Record<string, RecordOf<'GISLink'>>): State => ({ gisLink: records.GIS_LINK }),
  },

  effects: dispatch => ({
    async getGISLink(): Promise<void> {
      const found = await Api.get('GISLink');
      if (found) dispatch.gisLink.setGisLink(Object.fromEntries(found));
    },
  }),
});

/**
 * Fills in a template such as "https://gis.example/?id={ID}&area={ExtensionFieldTwo}". Placeholders without a value stay.
 * The values aren't encoded, since a template may take whole addresses from them.
 */
export function formatGISLink({ link, id, ...fields }: { link: string; id?: string } & RecordOf<'Asset'>) {
  const values = [
    ...extensionFieldEnumIds.map(field => [field, fields[field]] as const),
    ['ID', id] as const,
  ];
  return values.reduce(
    (text, [name, value]) => (value == null ? text : text.replaceAll(`{${name}}`, () => String(value))),
    link,
  );
}

/** The link for an asset, if there is a template. */
export const selectGisLinkUrl = createCachedSelector(
  (state, asset: RecordOf<'Asset'>) => [state.gisLink.gisLink?.URL, asset],
  (link, asset) => link && asset.AssetId && formatGISLink({ ...asset, link, id: asset.AssetId }),
);

/**
 * Opens the link for an asset. Answers false if that isn't possible, or if the asset's values have changed where the
 * template leads to.
 */
export function openGisLink(state: RootState, asset: RecordOf<'Asset'>): boolean {
  const template = state.gisLink.gisLink?.URL;
  const link = selectGisLinkUrl(state, asset);
  return !!link && originOf(link) === originOf(template) && openLink(link, template);
}

function originOf(address = '') {
  if (!URL.canParse(address)) return undefined;
  const { protocol, username, host } = new URL(address);
  return `${protocol}//${username}@${host}`;
}
