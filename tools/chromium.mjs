import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

/** The path of the browser for tests: the environment variable CHROMIUM, or the first browser that is installed. */
export function chromium() {
  const { env } = process;
  if (env.CHROMIUM) return env.CHROMIUM;
  const places = [
    {
      folders: (env.PATH ?? '').split(delimiter),
      names: ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'],
    },
    // On Windows and macOS browsers aren't on the path.
    {
      folders: [env.LOCALAPPDATA, env.ProgramFiles, env['ProgramFiles(x86)']],
      names: [
        'Google/Chrome/Application/chrome.exe',
        'Chromium/Application/chrome.exe',
        'Microsoft/Edge/Application/msedge.exe',
      ],
    },
    {
      folders: [env.HOME && join(env.HOME, 'Applications'), '/Applications'],
      names: ['Google Chrome', 'Chromium', 'Microsoft Edge'].map(
        name => `${name}.app/Contents/MacOS/${name}`,
      ),
    },
  ];
  return places
    .flatMap(({ folders, names }) =>
      names.flatMap(name => folders.filter(Boolean).map(folder => join(folder, name))),
    )
    .find(existsSync);
}
