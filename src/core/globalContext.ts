import { DataManager } from '~/platform';
import { noteWrite } from './api/writes';
import { inTurns } from './async';
import { logFailure } from './log';

const readOrThrow = async <Value = unknown>(key: string) =>
  ((await DataManager.getGlobalContextData(key)) ?? undefined) as Value | undefined;

/** Variables that the host keeps across restarts and logouts. They can hold any plain data. */
export const GlobalContext = {
  /** Answers whether the value was stored. */
  write: (key: string, value: unknown) =>
    attempt('WriteGlobalVariable', key, () => DataManager.setGlobalContextData(key, value)),

  /** Answers whether the variable was removed. */
  clear: (key: string) => attempt('clearGlobalVariable', key, () => DataManager.deleteGlobalContextData(key)),

  /** Answers undefined also when reading failed. Use `readOrThrow` to change a variable based on its value. */
  async read<Value = unknown>(key: string): Promise<Value | undefined> {
    try {
      return await readOrThrow<Value>(key);
    } catch (failure) {
      logFailed('readGlobalVariable', key, failure);
      return undefined;
    }
  },

  readOrThrow,
};

/**
 * Wrap reading a variable and writing its new value in this. Such changes run one after the other, so that none is
 * lost.
 */
export const changeVariables = inTurns();

async function attempt(name: string, key: string, step: () => Promise<void>): Promise<boolean> {
  try {
    await step();
    noteWrite(key);
    return true;
  } catch (failure) {
    logFailed(name, key, failure);
    return false;
  }
}

const logFailed = (name: string, key: string, failure: unknown) =>
  logFailure(`Cannot ${name} of Variable with key: ${key} with error: `, failure);
