import { getCacheDirectory } from '~/device/files';
import { getPlatform } from '~/device/launch';

/** A path in the device's cache directory. */
export const generatePath = (...parts: string[]) =>
  [getCacheDirectory(), ...parts].join(getPlatform() === 'windows' ? '\\' : '/');

/** The path as pictures are shown from it. */
export const getFixedPath = (path: string) => (getPlatform() === 'android' ? `file://${path}` : path);

export const getExtension = (mimeType: string) =>
  ['pdf', 'jpg', 'png', 'jpeg'].find(extension => mimeType.includes(extension)) ?? 'unknown';

/** The content as a data URL. */
export const getFullBase64 = (content: string, mimeType: string) =>
  content.startsWith('data:') ? content : `data:${mimeType};base64,${content}`;

/** The content of a data URL; nothing of any other text. */
export const stripBase64 = (url: string) => url.split('base64,')[1]?.split(',')[0] ?? '';

export const buildChunkedBase64 = (chunks: string[]) => chunks.join('');
