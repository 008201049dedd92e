/*
 * Opens one key-value store under the name "Storage" and exports its three functions.
 */
import { keyValueStore } from './keyValueStore';

export const { getItem, setItem, removeItem } = keyValueStore('Storage');
