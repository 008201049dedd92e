import { getContentType, stripBase64 } from '~/core/helpers/files';
import type { Picture } from '~/device/pictures/preparePicture';

/** A picture in an `Upload`. */
export interface UploadFile {
  base64: string;
  extension: string;
  /** No two files of a list have the same one. */
  name: string;
  mimetype: string;
  /** In bytes; 0 if it isn't known. */
  size: number;
}

/** An `Upload` also takes texts, which are files in base64, with or without the prefix of a data address. */
export type UploadValue = string | UploadFile | (string | UploadFile)[] | null;

let newest = 0;

/** The present time in milliseconds, or a little more, so that each file has a name of its own. */
function createName() {
  newest = Math.max(Date.now(), newest + 1);
  return String(newest);
}

export const toUploadFile = ({ base64, size }: Pick<Picture, 'base64' | 'size'>): UploadFile => ({
  base64,
  ...getContentType(base64),
  name: createName(),
  size,
});

export const transformValue = (value?: UploadValue): UploadFile[] =>
  (value ? [value].flat() : []).map(item =>
    typeof item === 'string' ? toUploadFile({ base64: stripBase64(item) || item, size: 0 }) : item,
  );

/** Puts the file in the place of the one with its name, or at the end. */
export function replaceValue(files: UploadFile[], file: UploadFile): UploadFile[] {
  const place = files.findIndex(({ name }) => name === file.name);
  return place < 0 ? [...files, file] : files.with(place, file);
}

export const removeValue = (files: UploadFile[], file: UploadFile) => files.filter(entry => entry !== file);
