import { expect, test } from 'vitest';
import { translationCatalogue } from '.';
import keys from './keys.txt?raw';

/** Expands a list such as "ticket.{title, showMore(total)}" to "ticket.title" and "ticket.showMore(total)". */
function expand(list: string): string[] {
  const wider = list.replace(/([\w.-]+)\.\{([^{}]*)\}/g, (_, group: string, members: string) =>
    members
      .split(', ')
      .map(member => `${group}.${member}`)
      .join(', '),
  );
  return wider === list ? list.split(', ') : expand(wider);
}

/** The paths of all texts in the catalogue with their placeholders, such as "ticket.showMore(total)". */
const pathsOf = (texts: object, start = ''): string[] =>
  Object.entries(texts).flatMap(([name, text]) => {
    if (typeof text === 'object') return pathsOf(text, `${start}${name}.`);
    const placeholders = [...text.matchAll(/{{(\w+)}}/g)].map(([, placeholder]) => placeholder).sort();
    return `${start}${name}${placeholders.length ? `(${placeholders.join(' ')})` : ''}`;
  });

// The back end's own texts use these keys, and so does code that creates keys from data. The type check can't find
// errors there.
test('the catalogue contains all texts that others use, with their placeholders', () => {
  const expected = expand(keys.trim().replace(/\s+/g, ' '));
  expect(expected).toHaveLength(1161);

  const paths = new Set(pathsOf(translationCatalogue.EN));
  expect(expected.filter(path => !paths.has(path))).toEqual([]);
});

test.each(['DE', 'ES', 'FR', 'NL', 'PT'] as const)(
  'the texts in %s have the English keys and placeholders, in the same order',
  language => {
    // The app shows none of these itself.
    const gaps = [
      'screens.Assets.Asset.Address',
      'screens.Assets.Asset.Description',
      'screens.Assets.Asset.MeasurementPoints',
    ];
    const expected = pathsOf(translationCatalogue.EN).filter(path => !gaps.includes(path));
    expect(pathsOf(translationCatalogue[language])).toEqual(expected);
  },
);
