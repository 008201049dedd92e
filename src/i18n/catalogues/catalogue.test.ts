import { expect, test } from 'vitest';
import { translationCatalogue } from '.';
import keys from './keys.txt?raw';

/** "ticket.{title, showMore(total)}" stands for "ticket.title" and "ticket.showMore(total)". */
function expand(list: string): string[] {
  const wider = list.replace(/([\w.-]+)\.\{([^{}]*)\}/g, (_, group: string, members: string) =>
    members
      .split(', ')
      .map(member => `${group}.${member}`)
      .join(', '),
  );
  return wider === list ? list.split(', ') : expand(wider);
}

/** Every text of the catalogue by its path, with its placeholders: "ticket.showMore(total)". */
const pathsOf = (texts: object, start = ''): string[] =>
  Object.entries(texts).flatMap(([name, text]) => {
    if (typeof text === 'object') return pathsOf(text, `${start}${name}.`);
    const placeholders = [...text.matchAll(/{{(\w+)}}/g)].map(([, placeholder]) => placeholder).sort();
    return `${start}${name}${placeholders.length ? `(${placeholders.join(' ')})` : ''}`;
  });

// The back end's own texts and the keys that are put together from data rely on these, and no type check sees that.
test('no text that others rely on is lost, nor one of its placeholders', () => {
  const expected = expand(keys.trim().replace(/\s+/g, ' '));
  expect(expected).toHaveLength(1161);

  const paths = new Set(pathsOf(translationCatalogue.EN));
  expect(expected.filter(path => !paths.has(path))).toEqual([]);
});
