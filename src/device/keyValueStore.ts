import { ask } from '~/platform';

/** Stores texts on the device. They are kept across restarts. */
export const keyValueStore = (manager: 'Storage' | 'SecureStorage') => ({
  getItem: (key: string) => ask(manager, 'getItem', { key }),
  setItem: (key: string, value: string) => ask(manager, 'setItem', { key, value }),
  removeItem: (key: string) => ask(manager, 'removeItem', { key }),
});
