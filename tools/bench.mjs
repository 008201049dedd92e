import { spawnSync } from 'node:child_process';
import { installBrowser, installPackages } from './setup.mjs';

installPackages();
installBrowser();

for (const command of [
  ['vitest', 'bench', '--run', '--project', 'node'],
  ['vite', 'build', '--logLevel', 'warn'],
  ['vitest', 'run', '--project', 'speed'],
]) {
  const { status } = spawnSync('npx', ['--no-install', ...command], { stdio: 'inherit' });
  if (status !== 0) process.exit(status ?? 1);
}
