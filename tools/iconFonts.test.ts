/*
 * Tries the search for icon names and the reduction of a font on the real Material Icons files
 * from `node_modules`.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { findNamed, reduceFont } from './iconFonts';

const folder = 'node_modules/@react-native-vector-icons/material-icons';
const all: Record<string, number> = JSON.parse(
  readFileSync(`${folder}/glyphmaps/MaterialIcons.json`, 'utf8'),
);
const font = readFileSync(`${folder}/fonts/MaterialIcons.ttf`);

test('the built app has the icons that its code names, and no others', async () => {
  // The placeholder turns `fast-` into `fast-*`, which matches both `fast-forward` and
  // `fast-rewind`. `edit` has no quotes, so it isn't found.
  const code = `<Icon name='add' /> <Icon name={\`fast-\${direction}\`} /> isOpen ? "close" : edit`;
  const named = findNamed(code, all);
  expect(Object.keys(named).sort()).toEqual(['add', 'close', 'fast-forward', 'fast-rewind']);
  expect((await reduceFont(font, named)).length).toBeLessThan(1000);
});

test('an icon that its font lacks ends the build', async () => {
  // `add` is in the font and 0x1f47b isn't, so the error has to name `ghost`.
  await expect(reduceFont(font, { add: all.add as number, ghost: 0x1f47b })).rejects.toThrow('ghost');
});
