import { execFileSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { chromium } from './chromium.mjs';
import { run } from './run.mjs';

const readJson = path => JSON.parse(readFileSync(path, 'utf8'));

/** Ends the command if this version of Node isn't one of those in `package.json`, such as "^20.19 || >=22.12". */
function checkNode() {
  const needed = readJson('package.json').engines.node;
  const { node } = process.versions;
  const [major, minor] = node.split('.').map(Number);
  const fits = needed.split(' || ').some(range => {
    const [first, second] = range.replace(/^\D+/, '').split('.').map(Number);
    return major === first ? minor >= second : major > first && range.startsWith('>=');
  });
  if (fits) return;
  console.error(`This needs Node ${needed}, and the installed version is ${node}.`);
  process.exit(1);
}

const getLibc = () => (process.report.getReport().header.glibcVersionRuntime ? 'glibc' : 'musl');

/** Whether an optional package is for this system. npm doesn't install the others. */
const isForHere = ({ os, cpu, libc }) =>
  os?.includes(process.platform) && cpu?.includes(process.arch) && (!libc || libc.includes(getLibc()));

/** Whether all packages of the lock file are installed, in its versions. */
function hasPackages() {
  // npm writes this file at the end of each installation.
  const list = 'node_modules/.package-lock.json';
  if (!existsSync(list)) return false;
  const installed = readJson(list).packages;
  const { '': _, ...wanted } = readJson('package-lock.json').packages;
  return Object.entries(wanted).every(([path, entry]) =>
    installed[path] ? installed[path].version === entry.version : entry.optional && !isForHere(entry),
  );
}

/** Installs the packages of the lock file, unless they are already installed. */
export function installPackages() {
  checkNode();
  if (hasPackages()) return;
  console.log('Installing packages. This can take a minute.');
  const status = run('npm ci --no-audit --no-fund');
  if (status !== 0) process.exit(status);
}

/** Finds a browser for the tests, or installs Debian's if possible. */
export function installBrowser() {
  if (chromium()) return;
  const apt = (...args) => execFileSync('apt-get', args, { stdio: 'inherit' });
  try {
    apt('update', '-qq');
    apt('install', '-y', '-qq', '--no-install-recommends', 'chromium', 'fonts-liberation');
  } catch {
    // The message below tells the user.
  }
  if (chromium()) return;
  console.error(
    'The tests need Chromium or Chrome, and none could be installed here.\n' +
      'Install one, or set CHROMIUM to its full path, and run the command again.',
  );
  process.exit(1);
}
