import sqlite from '@sqlite.org/sqlite-wasm';
import { createSql, type Sql } from './sql';

/** The databases and the secret key of a device. */
export interface Disk {
  /** Opens the files again that the browser has closed, and starts SQLite again after a crash. Mostly answers undefined at once. */
  reopen(): Promise<unknown> | undefined;
  /** Opens a database, and creates it if there is none of this name. One that is open is answered again. */
  open(name: string): Promise<Sql>;
  /** The names of all databases. */
  names(): string[];
  /** Deletes all databases but these. */
  keepOnly(names: string[]): void;
  /** Whether there is no room left. A full disk shows under many names, so ask this after a failure. */
  isFull(): Promise<boolean>;
  /** The key that encrypts the device's secrets. It can be used but not read. */
  secretKey(): Promise<CryptoKey>;
  /** Stands in for that key while it can't be opened. It may be another one in each run. */
  spareKey(): Promise<CryptoKey>;
}

export const sqliteModule = () => sqlite({ print: () => undefined, printErr: () => undefined });

export const createSecretKey = () =>
  crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt']);

let loaded: ReturnType<typeof sqliteModule> | undefined;

/** A disk for tests. It keeps its databases until the process ends, also when devices that use it restart. */
export function createMemoryDisk() {
  const databases = new Map<string, Sql>();
  const key = createSecretKey();
  const spare = createSecretKey();
  return {
    databases,
    reopen: () => undefined,
    async open(name: string) {
      loaded ??= sqliteModule();
      const sqlite = await loaded;
      const database = databases.get(name) ?? createSql(new sqlite.oo1.DB(':memory:'), sqlite);
      databases.set(name, database);
      return database;
    },
    names: () => [...databases.keys()],
    keepOnly(names: string[]) {
      for (const [name, database] of databases) {
        if (names.includes(name)) continue;
        database.close();
        databases.delete(name);
      }
    },
    isFull: async () => false,
    secretKey: () => key,
    spareKey: () => spare,
    close() {
      for (const database of databases.values()) database.close();
      databases.clear();
    },
  };
}
