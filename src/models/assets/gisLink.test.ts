/*
 * Each case loads one link template into a started app, then checks the link that is built for an
 * asset and whether it is opened. The rows run from templates that are filled in, through values
 * that would lead to another origin than the template, to an asset or template without content.
 * The window is stubbed, so a refused link shows as zero calls of its open function.
 */
import { afterEach, expect, it, vi } from 'vitest';
import type { RecordOf } from '~/schema';
import { startApp } from '~tests/app';
import { openGisLink, selectGisLinkUrl } from './gisLink';

afterEach(() => vi.unstubAllGlobals());

/**
 * The "$&" would insert the matched placeholder if the value were used as a plain replacement
 * string. The list is joined by a comma: "North,Quay $& 3".
 */
const asset = { AssetId: 'A17', ExtensionFieldTwo: ['North', 'Quay $& 3'] };
const page = 'https://gis.example/';

it.each<[template: string, asset: RecordOf<'Asset'>, link: string | undefined, isOpened: boolean]>([
  [`${page}{ID}?id={ID}&area={ExtensionFieldTwo}`, asset, `${page}A17?id=A17&area=North,Quay $& 3`, true],
  [`${page}{id}/{ExtensionFieldOne}`, asset, `${page}{id}/{ExtensionFieldOne}`, true],
  ['gis-app://show/{ID}', asset, 'gis-app://show/A17', true],
  ['https://gis.example{ID}', { AssetId: '.evil.example' }, 'https://gis.example.evil.example', false],
  ['https://gis.example{ID}', { AssetId: '@evil.example' }, 'https://gis.example@evil.example', false],
  ['{ID}', { AssetId: 'javascript:alert(1)' }, 'javascript:alert(1)', false],
  [page, {}, undefined, false],
  ['', asset, undefined, false],
])('fills in %s, and opens only what the template leads to', async (URL, given, link, isOpened) => {
  const app = await startApp({ records: { GISLink: [{ GISLinkId: 'GIS_LINK', URL }] } });
  const open = vi.fn();
  vi.stubGlobal('window', { open });
  vi.stubGlobal('navigator', { userAgentData: {} });
  await app.store.dispatch.gisLink.getGISLink();
  // An empty template yields an empty string and a missing id yields undefined, so both are
  // compared as undefined.
  expect(selectGisLinkUrl(app.store.getState(), given) || undefined).toBe(link);
  expect(openGisLink(app.store.getState(), given)).toBe(isOpened);
  expect(open).toHaveBeenCalledTimes(Number(isOpened));
  await app.stop();
});
