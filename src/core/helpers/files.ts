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

/** What a file's extension or type says about it. Pictures come first, since "image/svg+xml" is one. */
const kinds = {
  pdf: /pdf/,
  picture: /^image|^(avif|bmp|gif|heic|jfif|jpe?g|png|svg|tiff?|webp)$/,
  other:
    /csv|doc|excel|html?|json|odp|ods|odt|powerpoint|ppt|presentation|rtf|sheet|text|txt|word|xls|xml|zip/,
};
type FileKind = keyof typeof kinds;

/**
 * How a document can be shown: as a PDF file, as a picture, or not at all ("other"). Its extension tells what can't be shown, or its
 * type if the extension says nothing. Whether all else is a PDF file or a picture is told by the content, since the extension and the
 * type can be wrong. If the content doesn't tell it either, they count. Without them it is taken for a picture.
 */
export function getFileKind(extension = '', mimeType = '', content = ''): FileKind {
  const names = Object.keys(kinds) as FileKind[];
  const kindOf = (text: string) => names.find(kind => kinds[kind].test(text.toLowerCase()));
  const named = kindOf(extension) ?? kindOf(mimeType);
  if (named === 'other') return named;
  return kindOf(getContentType(content).extension) ?? named ?? 'picture';
}

/** How the content of each type of file begins. In a PDF file, something else may stand before that. */
const types = [
  { start: /^\xff\xd8\xff/, extension: 'jpg', mimetype: 'image/jpeg' },
  { start: /^\x89PNG/, extension: 'png', mimetype: 'image/png' },
  { start: /^GIF8/, extension: 'gif', mimetype: 'image/gif' },
  { start: /^RIFF/, extension: 'webp', mimetype: 'image/webp' },
  { start: /^BM/, extension: 'bmp', mimetype: 'image/bmp' },
  { start: /^(II\*|MM.\*)/s, extension: 'tiff', mimetype: 'image/tiff' },
  { start: /^.{4}ftyp.{0,40}(hei|hev)/s, extension: 'heic', mimetype: 'image/heic' },
  { start: /%PDF-/, extension: 'pdf', mimetype: 'application/pdf' },
];

/** Extension and MIME type of a content, which may have another type than its name or prefix tells. */
export function getContentType(content: string) {
  const start = readStart(content);
  const { extension = '', mimetype = 'application/octet-stream' } =
    types.find(type => type.start.test(start)) ?? {};
  return { extension, mimetype };
}

/** The first kilobyte of a file, each byte as one letter. The file is a data URL or base64 text. */
function readStart(content: string) {
  const base64 = content.slice(0, 1500).replace(/^data:[^,]*,|\s/g, '');
  const [valid = ''] = base64.match(/^([a-z\d+/]{4})*/i) ?? [];
  return atob(valid).slice(0, 1024);
}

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
