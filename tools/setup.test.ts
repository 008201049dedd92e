/*
 * Runs the real `installPackages` in a process of its own, inside a temporary project with made-up
 * package files. A fake `npm` in that folder prints its first argument instead of installing, so
 * the printed text shows whether an installation was started. The first table varies the installed
 * packages, the second the accepted versions of Node.
 */
import { spawnSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { delimiter, join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { afterEach, beforeEach, expect, it } from 'vitest';

let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'setup-'));
});
afterEach(() => rmSync(folder, { recursive: true }));

type Packages = Record<string, { version: string; [more: string]: unknown }>;

/** Has `installPackages` look at a project with these packages, and answers what it prints. */
function install(node: string, wanted: Packages, installed?: Packages) {
  const write = (name: string, content: object) =>
    writeFileSync(join(folder, name), JSON.stringify(content), { mode: 0o755 });
  write('package.json', { engines: { node } });
  write('package-lock.json', { packages: { '': { name: 'app' }, ...wanted } });
  mkdirSync(join(folder, 'node_modules'));
  // Without `installed` this file doesn't exist, which stands for a project where nothing was
  // installed yet.
  if (installed) write('node_modules/.package-lock.json', { packages: installed });
  // For `npm ci --no-audit --no-fund` this prints "npm ci", the last line that the tests expect.
  writeFileSync(join(folder, 'npm'), '#!/bin/sh\necho npm "$1"', { mode: 0o755 });
  // Windows takes this one.
  writeFileSync(join(folder, 'npm.cmd'), '@echo npm %1');
  const setup = pathToFileURL(join(import.meta.dirname, 'setup.mjs'));
  const script = `import { installPackages } from ${JSON.stringify(setup)}; installPackages();`;
  // `checkNode` may end its process, which would otherwise be that of the tests. The temporary
  // folder is the working directory, as `setup.mjs` reads relative paths, and comes first in PATH,
  // so that its `npm` is found before the real one.
  const { stdout, stderr } = spawnSync(process.execPath, ['--input-type=module', '-e', script], {
    cwd: folder,
    env: { PATH: folder + delimiter + process.env.PATH },
    encoding: 'utf8',
  });
  return (stdout + stderr).trim();
}

const react = { version: '19.3.0' };
/**
 * `here` names this system and processor, so it may not be missing although it is optional.
 * `elsewhere` differs in its system alone, which is enough to excuse its absence.
 */
const here = { version: '1.6.0', optional: true, os: [process.platform], cpu: [process.arch] };
const elsewhere = { ...here, os: ['plan9'] };

it.each<[string, boolean, Packages, Packages | undefined]>([
  ['all are installed', false, { react, here }, { react, here }],
  ['those for other systems are missing', false, { react, elsewhere }, { react }],
  ['one for this system is missing', true, { react, here }, { react }],
  ['one is missing', true, { react, here }, { here }],
  ['one has another version', true, { react }, { react: { version: '19.2.0' } }],
  ['none are installed', true, { react }, undefined],
])('if %s, packages are installed: %s', (_, isNeeded, wanted, installed) => {
  expect(install('>=20.0', wanted, installed)).toBe(
    isNeeded ? 'Installing packages. This can take a minute.\nnpm ci' : '',
  );
});

// With Node 22, `^18.0` fails because the major version differs, but `>=20.0` fits since 22 > 20.
// No Node reaches 999, so that range leaves the decision to the other one.
it.each([
  ['^20.19 || >=999.0', process.versions.node.startsWith('20.')],
  ['^18.0 || >=20.0', true],
  ['^18.0 || >=999.0', false],
])('of the versions of Node, %s contains this one: %s', (versions, fits) => {
  // The same packages are wanted and installed, so nothing but the check of Node can print
  // something.
  const said = install(versions, { react }, { react });
  expect(said).toBe(
    fits ? '' : `This needs Node ${versions}, and the installed version is ${process.versions.node}.`,
  );
});
