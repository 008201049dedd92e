/*
 * Installs what the measurements need, then runs benchmarks, build and speed tests in turn, ending
 * with the status of the first failure.
 */
import { run } from './run.mjs';
import { installBrowser, installPackages } from './setup.mjs';

installPackages();
installBrowser();

for (const command of [
  'vitest bench --run --project node',
  'vite build --logLevel warn',
  'vitest run --project speed',
]) {
  const status = run(`npx --no-install ${command}`);
  if (status !== 0) process.exit(status);
}
