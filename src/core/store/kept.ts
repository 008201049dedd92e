import type { Store } from '@reduxjs/toolkit';
import * as storage from '~/device/storage';
import { inTime, inTurns } from '../async';
import { logFailure } from '../log';

/** What outlives a restart: the settings and types without which no order can be shown before the next sync. */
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
/** Milliseconds in which changes gather before they are written. */
const PAUSE = 100;

type Slices = Record<string, unknown>;

/** Restores these slices from the device, and from then on writes them there whenever they have changed. */
export function keepSlices({ getState, dispatch, subscribe }: Store<Slices>) {
  const select = (): Slices => Object.fromEntries(names.map(name => [name, getState()[name]]));
  /** As the device has them. */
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
      if (typeof text !== 'string' || isOutdated || hasChanged(name)) continue;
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
    // What is still being restored is older than what is written now.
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
    /** Tells of every change in the store, the end of the restoring among them. */
    subscribe,
    getState: () => ({ bootstrapped }),
    /** Writes changed slices at once. */
    flush,
    /** Deletes the copy on the device. There is none until a slice changes again. */
    purge: () =>
      inTurn(() => {
        kept = select();
        return storage.removeItem(KEY);
      }),
    /** Writes no more changes. */
    pause() {
      unsubscribe();
      clearTimeout(timer);
    },
  };
}
