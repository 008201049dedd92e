/*
 * Makes a new version out of the existing build without building again. Files mention one another,
 * so the new names are also written into their texts, which changes their hashes. The worker's
 * list comes last, when all new hashes are known.
 */
import { cpSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { integrityOf } from '../tools/offlineFiles';
import { BUILD } from './server';

/** Replaces what the folder serves by another version of the app, whose files all have other names. */
export function deploy(folder: string, version: number) {
  rmSync(folder, { recursive: true, force: true });
  cpSync(BUILD, folder, { recursive: true });
  const assets = readdirSync(join(folder, 'assets'));
  // With version 2, `main.js` becomes `main-v2.js`.
  const renamed = (name: string) => name.replace(/\.\w+$/, ending => `-v${version}${ending}`);
  const names = new RegExp(assets.map(name => name.replaceAll('.', '\\.')).join('|'), 'g');
  const hashes = new Map<string, string>();
  for (const file of ['index.html', ...assets.map(name => `assets/${name}`)]) {
    const path = join(folder, file);
    const old = readFileSync(path);
    // Other files, such as pictures, are only renamed, as a detour through text could damage them.
    if (/\.(html|css|m?js)$/.test(file)) writeFileSync(path, old.toString().replace(names, renamed));
    hashes.set(integrityOf(old), integrityOf(readFileSync(path)));
    if (file !== 'index.html') renameSync(path, join(folder, 'assets', renamed(file.slice(7))));
  }
  const worker = join(folder, 'offline.js');
  const list = readFileSync(worker, 'utf8').replace(names, renamed);
  writeFileSync(
    worker,
    list.replace(/sha256-[\w+/=]+/g, hash => hashes.get(hash) ?? hash),
  );
}
