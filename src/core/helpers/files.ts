import { fileExists, getCacheDirectory, writeFile } from '~/device/files';
import { getPlatform } from '~/device/launch';
import type { BlobKey } from '~/platform';
import { logFailure } from '../log';

/** A path in the device's cache directory. */
export const generatePath = (...parts: string[]) =>
  [getCacheDirectory(), ...parts].join(getPlatform() === 'windows' ? '\\' : '/');

/** The path in the form in which pictures are loaded. */
export const getFixedPath = (path: string) => (getPlatform() === 'android' ? `file://${path}` : path);

export const getExtension = (mimeType: string) =>
  ['pdf', 'jpg', 'png', 'jpeg'].find(extension => mimeType.includes(extension)) ?? 'unknown';

/** The content as a data URL. */
export const getFullBase64 = (content: string, mimeType: string) =>
  content.startsWith('data:') ? content : `data:${mimeType};base64,${content}`;

/** The content of a data URL, or "" for any other text. */
export const stripBase64 = (url: string) => url.split('base64,')[1]?.split(',')[0] ?? '';

export const buildChunkedBase64 = (chunks: string[]) => chunks.join('');

/**
 * Writes content to a file, either bare base64 or a data URL. These files are only copies, so a failure is just logged.
 */
export async function saveBase64ToFile({
  uri,
  base64,
  isSkipWhenExist = false,
}: {
  uri: string;
  base64: string;
  isSkipWhenExist?: boolean;
}): Promise<void> {
  if (!uri || !base64) return logFailure('saveBase64ToFile ', `${uri ? 'base64' : 'uri'} is empty`);
  try {
    if (isSkipWhenExist && (await fileExists(uri))) return;
    await writeFile(uri, base64.replace(/^data:[^,]*,/, '').replace(/\s/g, ''));
  } catch (failure) {
    logFailure(`saveBase64ToFile createFile Error ${uri} `, failure);
  }
}

/** The name of a file in the host's blob store. */
export const createBlobKey = (containername: string, filename: string | number, path = ''): BlobKey => ({
  containername,
  filename: String(filename),
  path: path.length > 2 ? path.replace(/^\//, '') : path || '/',
});
