/*
 * Checks that searching and sorting give the same result in JavaScript and in SQL. Each case runs
 * twice: on the arrays below, and as a query to the pools that `beforeAll` has filled with the
 * same data.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { setLanguage } from '~/i18n';
import { startApp } from '~tests/app';
import { Api } from './api';
import { contains, searchFor } from './search';
import { byText, compareTexts } from './sorting';

const rows = [
  { AssetId: 'A1', Title: 'Ölleck am Kessel' },
  { AssetId: 'A2', Title: 'ÜBERDRUCK 100%' },
  { AssetId: 'A3', Title: 'Straße [3]*^ fünf' },
  { AssetId: 'A4', Title: 'Kessel', ExternalId: 'Lindenweg 12' },
  { AssetId: 'A5', Title: 'Zähler über Öl', ExternalId: '000471' },
];
/**
 * The titles stand in the expected order. They are split at spaces, so none may contain one.
 */
const sorted = {
  EN: 'boiler Boîte Café Duct Élan Möbel motor Zone',
  DE: 'Abluft Änderung Anlage Maß Mast ober Ölleck Ort Übergabe Uhr Zange',
  ES: 'Ácido agua ano anzuelo año aorta Único uno zona',
  FR: 'cœur corps Égout Élan fa façade fait Îlot image zone',
  NL: 'coördinatie cop één eerste zone',
  PT: 'Água ar caçamba cada Óleo ordem zona',
  // No such language is known. It sorts as English does.
  de_DE: 'boiler Boîte Café Duct Élan Möbel motor Zone',
};

let app: Awaited<ReturnType<typeof startApp>>;
beforeAll(async () => {
  const StorageLocation = Object.entries(sorted).flatMap(([Type, titles]) =>
    titles.split(' ').map(Title => ({ StorageLocationId: `${Type} ${Title}`, Type, Title })),
  );
  app = await startApp({ records: { Asset: rows, StorageLocation } });
});
afterAll(() => app.stop());

// Signs of SQL patterns count as they are: as wildcards, "0%" would also find A5 and "ü*f" would
// find "fünf". Beside another word, "47" finds 000471 since only zeros precede it, but "7"
// doesn't.
test.each([
  ['', 'A1 A2 A3 A4 A5'],
  [' kessel ', 'A1 A4'],
  ['ölleck', 'A1'],
  ['ÖL  kessel', 'A1'],
  ['überdruck', 'A2'],
  ['0%', 'A2'],
  ['straße', 'A3'],
  ['[3]*^ FÜNF', 'A3'],
  ['ü*f', ''],
  ['kessel lindenweg 12', 'A4'],
  ['lindenweg 13', ''],
  ['lindenweg 2', ''],
  ['zähler 47', 'A5'],
  ['zähler 7', ''],
  ['7', 'A5'],
])('a search for "%s" finds %s, in memory and in a pool', async (search, expected) => {
  const isFound = searchFor(search);
  const inMemory = rows.filter(({ AssetId, Title, ExternalId }) => isFound(AssetId, Title, ExternalId));
  expect(inMemory.map(({ AssetId }) => AssetId).join(' ')).toBe(expected);

  // Each word needs one value per column, so two words in three columns give six values after the
  // SQL.
  const [selection, ...selectionArgs] = contains(['AssetId', 'Title', 'ExternalId'], search);
  const inPool = await Api.getOrThrow('Asset', { selection, selectionArgs, orderBy: 'AssetId' });
  expect([...inPool.keys()].join(' ')).toBe(expected);
});

test.each(Object.entries(sorted))('%s sorts %s, in memory and in a pool', async (language, expected) => {
  setLanguage(language);
  const titles = expected.split(' ');
  // Starting from the reversed list, titles that compare as equal would stay in the wrong order
  // and fail the test.
  expect(titles.toReversed().toSorted(compareTexts)).toEqual(titles);
  // `byText` makes "olleck" of "Ölleck", and NOCASE puts that between "ober" and "Ort". Without
  // it, the capitals from A to Z would come before all small letters.
  const inPool = await Api.getOrThrow('StorageLocation', {
    selection: 'Type = ?',
    selectionArgs: [language],
    orderBy: `${byText('Title')} COLLATE NOCASE`,
  });
  expect(Array.from(inPool.values(), ({ Title }) => Title)).toEqual(titles);
});
