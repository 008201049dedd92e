import { keyValueStore } from './keyValueStore';

/** For keys and credentials. The device protects this storage. */
export const { getItem, setItem, removeItem } = keyValueStore('SecureStorage');
