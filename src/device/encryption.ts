import { toBytes } from './base64';

/** Encrypts texts that are stored on the device. Keep the key in the secure storage. */
const algorithm = 'AES-GCM';

const toBase64 = (bytes: Uint8Array) => btoa(Array.from(bytes, byte => String.fromCharCode(byte)).join(''));

const importKey = (key: string) =>
  crypto.subtle.importKey('raw', toBytes(key), algorithm, false, ['encrypt', 'decrypt']);

export const createKey = () => toBase64(crypto.getRandomValues(new Uint8Array(32)));

export async function encrypt(text: string, key: string): Promise<string> {
  const iv = crypto.getRandomValues(new Uint8Array(12));
  const content = await crypto.subtle.encrypt(
    { name: algorithm, iv },
    await importKey(key),
    new TextEncoder().encode(text),
  );
  return `${toBase64(iv)}.${toBase64(new Uint8Array(content))}`;
}

/** Rejects if the text was not encrypted with this key. */
export async function decrypt(encrypted: string, key: string): Promise<string> {
  const [iv = '', content = ''] = encrypted.split('.');
  const text = await crypto.subtle.decrypt(
    { name: algorithm, iv: toBytes(iv) },
    await importKey(key),
    toBytes(content),
  );
  return new TextDecoder().decode(text);
}
