import { spawnSync } from 'node:child_process';
import { randomInt } from 'node:crypto';
import { installBrowser, installPackages } from './setup.mjs';

installPackages();
installBrowser();

// The app is built with this code, and a journey opens the developer settings with it.
process.env.VITE_ACCESS_CODE ||= String(randomInt(1000, 10_000));
// A test in a browser that a busy machine has held up runs again. Those in Node don't, since that would hide races.
process.env.BROWSER_RETRIES = '2';

const steps = [
  [
    'format and lint',
    'biome',
    'ci',
    '--error-on-warnings',
    `--colors=${process.stdout.isTTY ? 'force' : 'off'}`,
    '.',
  ],
  ['types', 'tsc'],
  ['tests', 'vitest', 'run', '--project', 'node', '--project', 'screens'],
  ['build', 'vite', 'build', '--logLevel', 'warn'],
  // Each journey starts a browser, so only a few may run at the same time.
  [
    'journeys',
    'vitest',
    'run',
    '--project',
    'journeys',
    '--maxWorkers=3',
    '--maxConcurrency=1',
    '--testTimeout=300000',
  ],
];

for (const [name, command, ...args] of steps) {
  console.log(`\n— ${name}`);
  const { status } = spawnSync('npx', ['--no-install', command, ...args], { stdio: 'inherit' });
  if (status !== 0) {
    console.error(`\n${name}: failed`);
    process.exit(status ?? 1);
  }
}
