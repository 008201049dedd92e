import type { Values } from './values';

export type Secrets = ReturnType<typeof protect>;

const toText = (bytes: Uint8Array) => btoa(Array.from(bytes, byte => String.fromCharCode(byte)).join(''));
const toBytes = (text: string) => Uint8Array.from(atob(text), char => char.charCodeAt(0));

/**
 * Encrypts texts before they are stored. The key never leaves the device's key store. If it is lost, the texts can't be
 * read any more.
 */
export function protect(values: Values, key: CryptoKey) {
  return {
    async get(name: string): Promise<string | null> {
      const [iv, data] = (values.get(name) ?? '').split('.').map(toBytes);
      if (!iv || !data) return null;
      const text = await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, data).catch(() => null);
      return text && new TextDecoder().decode(text);
    },
    async set(name: string, text: string) {
      const iv = crypto.getRandomValues(new Uint8Array(12));
      const data = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, new TextEncoder().encode(text));
      values.set(name, `${toText(iv)}.${toText(new Uint8Array(data))}`);
    },
    remove: values.remove,
  };
}
