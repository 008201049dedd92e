import { randomInt } from 'node:crypto';
import { availableParallelism } from 'node:os';
import { run } from './run.mjs';
import { installBrowser, installPackages } from './setup.mjs';

installPackages();
installBrowser();

// The app is built with this code, and a journey opens the developer settings with it.
process.env.VITE_ACCESS_CODE ||= String(randomInt(1000, 10_000));
// A test in a browser that a busy machine has held up runs again. Those in Node don't, since that would hide races.
process.env.BROWSER_RETRIES = '2';

// Each journey starts a browser, which keeps more than one processor busy.
const journeys = Math.max(2, Math.round(availableParallelism() * 0.6));

const steps = [
  ['format and lint', `biome ci --error-on-warnings --colors=${process.stdout.isTTY ? 'force' : 'off'} .`],
  ['types', 'tsc'],
  ['tests', 'vitest run --project node --project screens'],
  ['build', 'vite build --logLevel warn'],
  ['journeys', `vitest run --project journeys --maxWorkers=${journeys} --testTimeout=300000`],
];

for (const [name, command] of steps) {
  console.log(`\n— ${name}`);
  const status = run(`npx --no-install ${command}`);
  if (status !== 0) {
    console.error(`\n${name}: failed`);
    process.exit(status);
  }
}
