import { keyValueStore } from './keyValueStore';

/** For keys and credentials: the device protects what is kept here. */
export const { getItem, setItem, removeItem } = keyValueStore('SecureStorage');
