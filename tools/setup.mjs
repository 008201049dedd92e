import { execFileSync } from 'node:child_process';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { chromium } from './chromium.mjs';

const run = (command, ...args) => execFileSync(command, args, { stdio: 'inherit' });

/** Installs the packages of the lock file, unless they are already installed. */
export function installPackages() {
  const lock = readFileSync('package-lock.json', 'utf8');
  const mark = 'node_modules/.installed-lock.json';
  if (existsSync(mark) && readFileSync(mark, 'utf8') === lock) return;
  console.log('Installing packages. This can take a minute.');
  run('npm', 'ci', '--no-audit', '--no-fund');
  writeFileSync(mark, lock);
}

/** Finds a browser for the tests, or installs Debian's if possible. */
export function installBrowser() {
  if (chromium()) return;
  try {
    run('apt-get', 'update', '-qq');
    run('apt-get', 'install', '-y', '-qq', 'chromium', 'fonts-liberation');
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
