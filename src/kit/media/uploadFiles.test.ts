/*
 * Checks how upload values become files, how a list of them changes, and how a bare signature text
 * becomes a data address.
 */
import { expect, test } from 'vitest';
import { getSource } from './Signature';
import { removeValue, replaceValue, transformValue } from './uploadFiles';

/**
 * The opening bytes of each format are enough here, as the type is read from the content.
 */
const jpeg = btoa('\xff\xd8\xff\xe0');
const png = btoa('\x89PNG\r\n\x1a\n');

test('texts become files with names of their own, so that each can be replaced or removed alone', () => {
  // The second text claims to be a JPEG but holds PNG bytes, and the content must win. The first
  // and third are equal, so their names alone tell them apart.
  const files = transformValue([jpeg, `data:image/jpeg;base64,${png}`, jpeg]);
  const [first, second, third] = files;
  expect(files).toMatchObject([
    { base64: jpeg, extension: 'jpg', mimetype: 'image/jpeg', size: 0 },
    { base64: png, extension: 'png', mimetype: 'image/png', size: 0 },
    { base64: jpeg },
  ]);
  if (!first || !second || !third) throw new Error('Each text is a file.');
  expect(removeValue(files, second)).toEqual([first, third]);
  // Keeps the name of the second file and so takes its place in the middle. Below, a list without
  // that name gets the file at its end.
  const edited = { ...second, base64: jpeg };
  expect(replaceValue(files, edited)).toEqual([first, edited, third]);
  expect(replaceValue([first], second)).toEqual([first, second]);
  expect(transformValue(first)).toEqual([first]);
  expect(transformValue(null)).toEqual([]);
});

test.each([
  ['', ''],
  ['AAAA', 'data:image/jpg;base64,AAAA'],
  ['data:image/png;base64,AAAA', 'data:image/png;base64,AAAA'],
])('the signature %j is shown from %j', (text, source) => expect(getSource(text)).toBe(source));
