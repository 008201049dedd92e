import { ask } from '~/platform';
import { toBytes } from './base64';
import { getPlatform } from './launch';

/** The directory for files that the app can download or create again. */
export const getCacheDirectory = () => (getPlatform() === 'windows' ? 'C:\\cache' : '/cache');

/** Reads a file as base64 text. Undefined if it doesn't exist. */
export const readFile = async (path: string) => (await ask('Files', 'read', { path })) ?? undefined;

export async function readTextFile(path: string): Promise<string | undefined> {
  const content = await readFile(path);
  return content && new TextDecoder().decode(toBytes(content));
}

/** Writes a file, or replaces it. The content is base64 text. */
export const writeFile = (path: string, content: string) => ask('Files', 'write', { path, content });

export const fileExists = (path: string) => ask('Files', 'exists', { path });

/** Deletes a file. Succeeds also if there is none. */
export const deleteFile = (path: string) => ask('Files', 'remove', { path });

/** The paths of all files that begin like this. */
export const listFiles = (start: string) => ask('Files', 'list', { start });
