import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Plugin } from 'vite';

/** The packages of the icon fonts contain only the packages' own licences. */
const fontNotices = `The icons are drawn with these fonts:
Material Icons, copyright Google, Apache License 2.0.
Material Design Icons, copyright Pictogrammers, Apache License 2.0.
Ionicons, copyright Ionic, MIT License.
The Apache License 2.0 stands in full below dompurify.
`;

const packageFolder = /^.*\/node_modules\/(?:@[^/]+\/)?[^/]+/;

/**
 * Writes `licenses.txt` beside the built app. It contains the licences of all packages whose code or fonts are part of
 * the app, including its workers.
 */
export function licenses() {
  const folders = new Set<string>();
  const note = (file: string) => {
    const [folder] = packageFolder.exec(file.replaceAll('\\', '/')) ?? [];
    if (folder) folders.add(folder);
  };
  /** Workers are built separately, with their own plugins. */
  const collect: Plugin = {
    name: 'licenses-collect',
    apply: 'build',
    transform: (_, file) => note(file),
  };
  const write: Plugin = {
    name: 'licenses-write',
    apply: 'build',
    generateBundle: {
      order: 'post',
      handler(_, bundle) {
        for (const output of Object.values(bundle))
          if (output.type === 'asset')
            for (const file of output.originalFileNames) note(join(process.cwd(), file));
        const entries = Array.from(folders, describe).sort();
        this.emitFile({
          type: 'asset',
          fileName: 'licenses.txt',
          source: [fontNotices, ...entries].join('\n\n'),
        });
      },
    },
  };
  return { collect, write };
}

function describe(folder: string): string {
  const { name, version, license = '' } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'));
  const file = readdirSync(folder).find(entry => /^licen[cs]e/i.test(entry));
  return [`${name} ${version} (${license})`, file && readFileSync(join(folder, file), 'utf8').trim()]
    .filter(Boolean)
    .join('\n\n');
}
