import { spawnSync } from 'node:child_process';
import { installBrowser, installPackages } from './setup.mjs';

installPackages();
installBrowser();

for (const given of [
  ['bench', '--run', '--project', 'node'],
  ['run', '--project', 'speed'],
]) {
  const { status } = spawnSync('npx', ['--no-install', 'vitest', ...given], { stdio: 'inherit' });
  if (status !== 0) process.exit(status ?? 1);
}
