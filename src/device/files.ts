import { ask } from '~/platform';
import { toBytes } from './base64';
import { getPlatform } from './launch';

/** Where the app keeps files that it can fetch or make again, by the rules of the platform. */
export const getCacheDirectory = () => (getPlatform() === 'windows' ? 'C:\\cache' : '/cache');

/** The content as base64 text; nothing when there is no such file. */
export const readFile = async (path: string) => (await ask('Files', 'read', { path })) ?? undefined;

export async function readTextFile(path: string): Promise<string | undefined> {
  const content = await readFile(path);
  return content && new TextDecoder().decode(toBytes(content));
}

/** Takes the content as base64 text, and replaces a file that is there. */
export const writeFile = (path: string, content: string) => ask('Files', 'write', { path, content });

/** In bytes; nothing when there is no such file. */
export const getFileSize = async (path: string) => (await ask('Files', 'getSize', { path })) ?? undefined;

export const fileExists = async (path: string) => (await getFileSize(path)) !== undefined;

/** A file that isn't there is no failure. */
export const deleteFile = (path: string) => ask('Files', 'remove', { path });
