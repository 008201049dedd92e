import { ask } from '~/platform';

/** Texts kept across restarts, on the device only. */
export const keyValueStore = (manager: 'Storage' | 'SecureStorage') => ({
  getItem: (key: string) => ask(manager, 'getItem', { key }),
  setItem: (key: string, value: string) => ask(manager, 'setItem', { key, value }),
  removeItem: (key: string) => ask(manager, 'removeItem', { key }),
});
