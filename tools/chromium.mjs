import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

/** The path of the browser for tests: the environment variable CHROMIUM, or the first browser on the path. */
export function chromium() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];
  const folders = (process.env.PATH ?? '').split(delimiter);
  return names.flatMap(name => folders.map(folder => join(folder, name))).find(existsSync);
}
