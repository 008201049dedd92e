/*
 * Checks how files are written, named and sorted into kinds. Only the writing needs a device; the
 * rest works on plain values.
 */
import { expect, it } from 'vitest';
import { readFile } from '~/device/files';
import { startDevice } from '~tests/device';
import { createBlobKey, getFileKind, saveBase64ToFile } from './files';

it('writes the content of a data URL, and keeps an existing file on request', async () => {
  const device = await startDevice();
  const save = async (base64: string, isSkipWhenExist = false) => {
    await saveBase64ToFile({ uri: '/cache/a', base64, isSkipWhenExist });
    return readFile('/cache/a');
  };
  // The prefix and the line break within the base64 are removed before writing.
  expect(await save('data:image/heic;base64,QU\r\nJD')).toBe('QUJD');
  expect(await save('REVG', true)).toBe('QUJD');
  // Empty content is logged and returns before the write, so the old file stays.
  expect(await save('')).toBe('QUJD');
  expect(device.errors).toEqual([expect.stringContaining('saveBase64ToFile base64 is empty')]);
  device.stop();
});

// Only a folder longer than two characters loses its leading slash: "/ab" becomes "ab", but "/a"
// stays.
it.each([
  [5, undefined, '5', '/'],
  ['f', '', 'f', '/'],
  ['f', '/a', 'f', '/a'],
  ['f', '/ab', 'f', 'ab'],
  ['f', 'TOOL/1/tool_picture', 'f', 'TOOL/1/tool_picture'],
])('names the blob %s in the folder %s', (name, folder, filename, path) =>
  expect(createBlobKey('Default', name, folder)).toEqual({ containername: 'Default', filename, path }),
);

// 1000 line breaks and the 8 characters of "%PDF-1.4" make 1008 bytes, or 1344 base64 letters,
// which still fit into the inspected start. A text file that merely mentions this header is
// settled by its extension before the content counts.
it.each<[extension: string | undefined, mimeType: string | undefined, kind: string, content?: string]>([
  ['PDF', '', 'pdf'],
  ['', 'application/pdf', 'pdf'],
  ['jpg', 'text/plain', 'picture'],
  ['', 'image/svg+xml', 'picture'],
  ['dat', 'application/octet-stream', 'picture'],
  [undefined, undefined, 'picture'],
  ['docx', 'application/octet-stream', 'other'],
  ['', 'application/vnd.ms-excel', 'other'],
  ['txt', '', 'other'],
  ['', 'binary/octet-stream', 'pdf', btoa('%PDF-1.4')],
  ['', '', 'pdf', `data:;base64,${btoa(`${'\n'.repeat(1000)}%PDF-1.4`)}`],
  ['txt', '', 'other', btoa('How a %PDF-1.4 file begins')],
])('takes a file with the extension %j and the type %j for: %s', (extension, mimeType, kind, content) =>
  expect(getFileKind(extension, mimeType, content)).toBe(kind),
);
