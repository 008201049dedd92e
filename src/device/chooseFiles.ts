/** A file that the user has chosen. */
export interface ChosenFile {
  name: string;
  /** The MIME type; "" if the device doesn't know it. */
  type: string;
  /** The size in bytes. */
  size: number;
  /** Reads the content as base64 text. */
  read: () => Promise<string>;
}

/**
 * Lets the user choose files of the given types, such as "image/*". The app gets only these files, so it needs no
 * permission for the device's storage. If the user cancels, the answer is empty.
 */
export const chooseFiles = async (types: string[]): Promise<ChosenFile[]> =>
  (await openChoice(types)).map(file => ({
    name: file.name,
    type: file.type,
    size: file.size,
    read: () => readContent(file),
  }));

/** The browser only allows this right after a press, so nothing slow may come before it. */
export function openChoice(types: string[], multiple = true): Promise<File[]> {
  const input = document.createElement('input');
  Object.assign(input, { type: 'file', multiple, accept: types.join(), hidden: true });
  return new Promise<File[]>(resolve => {
    input.onchange = () => resolve([...(input.files ?? [])]);
    input.oncancel = () => resolve([]);
    input.click();
    // Safari drops a field that isn't on the page, and its answer never arrives. The page mustn't hear the click, which would
    // close what is open.
    document.body.append(input);
  }).finally(() => input.remove());
}

/** The content as base64 text. */
export function readContent(file: Blob): Promise<string> {
  const reader = new FileReader();
  return new Promise((resolve, reject) => {
    reader.onload = () => resolve(String(reader.result).replace(/^[^,]*,?/, ''));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });
}
