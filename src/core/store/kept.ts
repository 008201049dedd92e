import type { Store } from '@reduxjs/toolkit';
import * as storage from '~/device/storage';
import { inTime, inTurns } from '../async';
import { logFailure } from '../log';

/**
 * The slices that are kept across restarts: settings and types, without which the app couldn't show orders before the next
 * sync, and the notes for follow-up work.
 */
const names = [
  'mobileSettings',
  'workOrderSettings',
  'serviceReportSettings',
  'priority',
  'orderTypes',
  'statusTypes',
  'commentTypes',
  'activityTypes',
  'followUpTask',
];

const KEY = 'persist:root';
/** Changes are collected for this many milliseconds before they are written. */
const PAUSE = 100;

type Slices = Record<string, unknown>;

/** Restores these slices from the device, and writes them there after each change. */
export function keepSlices({ getState, dispatch, subscribe }: Store<Slices>) {
  const select = (): Slices => Object.fromEntries(names.map(name => [name, getState()[name]]));
  /** The slices as they are stored on the device. */
  let kept = select();
  const hasChanged = (name: string) => getState()[name] !== kept[name];

  const inTurn = inTurns();
  let bootstrapped = false;
  let isOutdated = false;
  let timer: ReturnType<typeof setTimeout> | undefined;

  async function restore() {
    const texts: Slices = JSON.parse((await inTime(5, storage.getItem(KEY))) || '{}');
    for (const name of names) {
      const text = texts[name];
      if (typeof text !== 'string' || text === 'null' || isOutdated || hasChanged(name)) continue;
      kept[name] = JSON.parse(text);
      dispatch({ type: `${name}/dev_set`, payload: kept[name] });
    }
  }

  async function write() {
    if (!names.some(hasChanged)) return;
    const slices = select();
    const texts = names.map(name => [name, JSON.stringify(slices[name])]);
    await storage.setItem(KEY, JSON.stringify(Object.fromEntries(texts)));
    kept = slices;
  }

  function flush() {
    // This write is newer than the slices that are still being restored.
    isOutdated = true;
    clearTimeout(timer);
    timer = undefined;
    return inTurn(write).catch(cause => logFailure('Cannot keep the settings: ', cause));
  }

  function writeSoon() {
    if (bootstrapped && !timer && names.some(hasChanged)) timer = setTimeout(flush, PAUSE);
  }

  const unsubscribe = subscribe(writeSoon);
  inTurn(restore)
    .catch(cause => logFailure('Cannot restore the settings: ', cause))
    .then(() => {
      bootstrapped = true;
      dispatch({ type: 'kept/restored' });
    });

  return {
    /** Calls the listener after every change of the store, and when the slices are restored. */
    subscribe,
    getState: () => ({ bootstrapped }),
    /** Writes changed slices at once. */
    flush,
    /** Deletes the copy on the device. The next change of a slice writes it again. */
    purge: () =>
      inTurn(() => {
        kept = select();
        return storage.removeItem(KEY);
      }),
    /** Stops writing changes. */
    pause() {
      unsubscribe();
      clearTimeout(timer);
    },
  };
}
