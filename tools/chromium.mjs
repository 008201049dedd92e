import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

/** Where the browser for tests is: the setting CHROMIUM, else the first one on the path. */
export function chromium() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];
  const folders = (process.env.PATH ?? '').split(delimiter);
  return names.flatMap(name => folders.map(folder => join(folder, name))).find(existsSync);
}
