import { DEFAULT_LANGUAGE, getLanguage, getLocale } from '~/i18n';

const collators = new Map<string, Intl.Collator>();

/** Compares two texts for a list in the order of the user's language. */
export function compareTexts(one = '', other = ''): number {
  const locale = getLocale();
  const collator = collators.get(locale) ?? new Intl.Collator(locale);
  collators.set(locale, collator);
  return collator.compare(one, other);
}

/** The letters that SQLite would sort after Z, and where the languages sort them. */
const places: Record<string, Record<string, string>> = {
  EN: { a: 'äà', e: 'éè', o: 'ö', u: 'ü', ss: 'ß' },
  DE: { a: 'ä', o: 'ö', u: 'ü', ss: 'ß' },
  ES: { a: 'á', e: 'é', i: 'í', o: 'ó', u: 'úü', 'n~': 'ñ' },
  FR: { a: 'àâ', c: 'ç', e: 'éèêë', i: 'îï', o: 'ô', u: 'ùûü', oe: 'œ' },
  NL: { a: 'áä', e: 'éèë', i: 'ï', o: 'óö', u: 'ü' },
  PT: { a: 'áâãà', c: 'ç', e: 'éê', i: 'í', o: 'óôõ', u: 'ú' },
};

/**
 * SQL that sorts a column of texts in the order of the user's language. Most texts only have letters from A to Z, and the
 * rows of the longest lists are all sorted for each page. So only the others are changed.
 */
export function byText(column: string): string {
  let changed = column;
  for (const [place, letters] of Object.entries(places[getLanguage()] ?? places[DEFAULT_LANGUAGE] ?? {}))
    for (const letter of letters + letters.replace('ß', '').toUpperCase())
      changed = `REPLACE(${changed}, '${letter}', '${place}')`;
  const hasOthers = `LENGTH(${column}) < LENGTH(CAST(${column} AS BLOB))`;
  return `CASE WHEN ${hasOthers} THEN ${changed} ELSE ${column} END`;
}
