/*
 * Keeps the folders of the repository apart by reading the imports in their source code as text.
 * Each test lists source files, resolves what they load to paths from the root, and collects
 * forbidden pairs as "file uses file". Comparing that list with an empty one makes a failure show
 * every offending import at once.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path/posix';
import { describe, expect, it } from 'vitest';

/** The folders of `src`, from top to bottom. Each may only use those below it. */
const layers = [
  'main',
  'app',
  'navigation',
  'features',
  'components',
  'models',
  'kit',
  'headless',
  'hooks',
  'routing',
  'core',
  'i18n',
  'device',
  'platform',
  'schema',
];

const sources = (folder: string) =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter(file => /\.tsx?$/.test(file) && !/\.(test|bench)\.tsx?$/.test(file))
    .map(file => join(folder, file.replaceAll('\\', '/')));

/** The files that a source imports at run time, as paths from the repository's root. Imported types don't count. */
function loads(file: string) {
  // Drops lines that start as comments, so that an import quoted in one doesn't count.
  const code = readFileSync(file, 'utf8').replace(/^\s*(\/\/|\*).*$/gm, '');
  // The first half finds `import './a'` and `import … from './a'`, also for exports, and the
  // second finds `import('./a')`. `import type` and `typeof import(…)` are passed over. Only
  // single quotes are recognised.
  const found = code.matchAll(
    /(?:^|;)\s*(?:import|export)\s+(?!type\b)(?:[^'";]*?\bfrom\s+)?'([^']+)'|(?<!typeof )\bimport\(\s*'([^']+)'/gm,
  );
  return [...found].flatMap(([, from, later]) => {
    // In `src/app/x.ts`, `../kit/y` becomes `src/kit/y`. `~/core/z` becomes `src/core/z`, and
    // `~host/z` becomes `host/z`. Names of packages stay as they are.
    const name = from ?? later ?? '';
    if (name.startsWith('.')) return [join(dirname(file), name)];
    return [name.replace(/^~(host|tests)\//, '$1/').replace(/^~\//, 'src/')];
  });
}

/**
 * The position in `layers`, where a greater number is a lower layer. It is -1 for packages, for
 * paths outside `src` and for folders that aren't in the list.
 */
const layerOf = (path: string) => (path.startsWith('src/') ? layers.indexOf(path.split('/')[1] ?? '') : -1);

describe('imports', () => {
  // The tests below would also pass if they had nothing to compare.
  it('are found in each layer', () => {
    const found = sources('src').filter(file => loads(file).some(used => layerOf(used) === layerOf(file)));
    expect(found.map(layerOf)).toEqual(expect.arrayContaining([...layers.keys()]));
  });

  it('a layer of the app uses only those below it', () => {
    // A file of `features` (3) that loads from `app` (1) is wrong, since 3 > 1. Loading from its
    // own layer is allowed, and packages drop out by their -1.
    const wrong = sources('src').flatMap(file =>
      loads(file)
        .filter(used => /^(host|tests)\//.test(used) || (layerOf(file) > layerOf(used) && layerOf(used) >= 0))
        .map(used => `${file} uses ${used}`),
    );
    expect(wrong).toEqual([]);
  });

  it('the host uses only the schema and the platform of the app', () => {
    const wrong = sources('host').flatMap(file =>
      loads(file)
        .filter(used => used.startsWith('src/') && !/^src\/(schema|platform)\b/.test(used))
        .map(used => `${file} uses ${used}`),
    );
    expect(wrong).toEqual([]);
  });

  it('a feature uses only the models, rules and routes of others', () => {
    const feature = (path: string) => /^src\/features\/([^/]+)\/?(.*)/.exec(path);
    const wrong = sources('src').flatMap(file =>
      loads(file)
        .filter(used => {
          // A path outside the features leaves `from` or `to` undefined and is accepted. An import
          // of another feature's folder itself has an empty `inside`, and so is refused.
          const [, from] = feature(file) ?? [];
          const [, to, inside = ''] = feature(used) ?? [];
          return from && to && from !== to && !/^(models|rules|routes)\b/.test(inside);
        })
        .map(used => `${file} uses ${used}`),
    );
    expect(wrong).toEqual([]);
  });
});
