import { createSecretKey } from '../disk';

/** For how many milliseconds the device waits for its key. Sometimes IndexedDB never answers until the page loads again. */
const PATIENCE = 20_000;

export const secretKey = () => inTime(PATIENCE, readKey(indexedDB, 'device'));

/** If no key can be kept, the answered one only lasts until the page loads again. */
export const spareKey = () => inTime(PATIENCE / 4, readSpareKey()).catch(createSecretKey);

/** If one database is damaged, Chromium can't open the others either, except for those in another bucket. */
async function readSpareKey() {
  const { storageBuckets } = navigator as {
    storageBuckets?: { open(name: string): Promise<{ indexedDB: IDBFactory }> };
  };
  const bucket = await storageBuckets?.open('spare');
  return readKey(bucket?.indexedDB ?? indexedDB, 'spare');
}

/** IndexedDB can keep a key without revealing it. */
async function readKey(databases: IDBFactory, name: string): Promise<CryptoKey> {
  const opening = databases.open(name);
  opening.onupgradeneeded = () => opening.result.createObjectStore('keys');
  const database = await done(opening);
  const keys = () => database.transaction('keys', 'readwrite').objectStore('keys');
  const kept = await done<CryptoKey | undefined>(keys().get('secret'));
  if (kept) return kept;
  const key = await createSecretKey();
  await done(keys().put(key, 'secret'));
  return key;
}

const done = <Result>(request: IDBRequest<Result>) =>
  new Promise<Result>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

const inTime = <Answer>(milliseconds: number, answer: Promise<Answer>) =>
  Promise.race([
    answer,
    new Promise<never>((_, reject) => {
      setTimeout(() => reject(new Error('The browser does not answer.')), milliseconds);
    }),
  ]);
