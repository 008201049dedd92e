import { spawnSync } from 'node:child_process';

/** Runs a command and answers its exit status. On Windows npm and npx are scripts, which only a shell can start. */
export const run = command => spawnSync(command, { stdio: 'inherit', shell: true }).status ?? 1;
