import type { FullBlobKey } from '~/platform';
import type { createBlobs } from './blobs';

/**
 * The app's own files. They are stored as blobs and deleted with them. The `dataPath` of a blob can be read here, too.
 */
export function createFiles(blobs: ReturnType<typeof createBlobs>) {
  return {
    read: (path: string) => blobs.read(keyOf(path), true)?.base64Data ?? null,
    write: (path: string, content: string) => blobs.write(keyOf(path), { mimeType: '', base64Data: content }),
    exists: (path: string) => blobs.has(keyOf(path)),
    remove: (path: string) => blobs.delete(keyOf(path)),
    list: blobs.namesFrom,
  };
}

function keyOf(path: string): FullBlobKey {
  const [, container, folder, filename] = path.match(/^blobs\/([^/]*)\/([^/]*)\/([^/]*)$/) ?? [];
  const decode = (part = '') => decodeURIComponent(part);
  return {
    applicationname: null,
    containername: decode(container),
    path: decode(folder),
    filename: filename === undefined ? path : decode(filename),
  };
}
