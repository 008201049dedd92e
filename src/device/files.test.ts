/*
 * Runs the file functions against a started test device: files must survive a restart and vanish
 * on deletion or a blob storage reset, and a downloaded blob must read back as text.
 */
import { afterEach, expect, it } from 'vitest';
import { DataManager, SyncManager } from '~/platform';
import { startDevice, type TestDevice } from '~tests/device';
import { deleteFile, fileExists, readFile, readTextFile, writeFile } from './files';

let device: TestDevice;
afterEach(() => device.stop());

/**
 * The percent sign begins no valid escape here, so decoding this path like an address would throw.
 */
const path = '/cache/100% wet.png';
const content = btoa('five!');

it('keeps files after a restart, until they are deleted', async () => {
  device = await startDevice();
  await writeFile(path, btoa('old'));
  await writeFile(path, content);
  await device.restart();
  expect([await readFile(path), await fileExists(path)]).toEqual([content, true]);

  await deleteFile(path);
  // The second call finds no file and must still resolve.
  await deleteFile(path);
  expect([await readFile(path), await fileExists(path)]).toEqual([undefined, false]);

  await writeFile(path, content);
  await DataManager.resetBlobStorage();
  expect(await fileExists(path)).toBe(false);
});

it('reads the file of a blob', async () => {
  const key = { containername: 'Default', filename: 'a/b', path: '' };
  // btoa turns each character into one byte, so the text becomes UTF-8 first: "ü" gives two bytes,
  // as readTextFile expects.
  const base64Data = btoa(String.fromCharCode(...new TextEncoder().encode('{"title":"Prüfung"}')));
  device = await startDevice({ cloud: { blobs: [{ ...key, mimeType: 'application/json', base64Data }] } });
  const blob = await SyncManager.downloadBlob(key, false);
  expect(await readTextFile(blob?.dataPath ?? '')).toBe('{"title":"Prüfung"}');
});
