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
 /*
  * Lets the user choose files of the given types, such as "image/*". The app gets only these files, so it needs no
  * permission for the device's storage. If the user cancels, the answer is empty.
  */
export function chooseFiles(types: string[]): Promise<ChosenFile[]> {
  const input = document.createElement('input');
  Object.assign(input, { type: 'file', multiple: true, accept: types.join() });
  return new Promise(resolve => {
    input.onchange = () => resolve(Array.from(input.files ?? [], describe));
    input.oncancel = () => resolve([]);
    input.click();
  });
}

const describe = (file: File): ChosenFile => ({
  name: file.name,
  type: file.type,
  size: file.size,
  read: () => readContent(file),
});

function readContent(file: File): Promise<string> {
  const reader = new FileReader();
  return new Promise((resolve, reject) => {
    reader.onload = () => resolve(String(reader.result).replace(/^[^,]*,?/, ''));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });
}
