import { hasUnsentRecords } from '~/device/account';
import { askToKeepData, isDataKept, readNote, writeNote } from '~/device/deletion';
import { getDeviceInfo } from '~/device/deviceInfo';
import { getGlobalT } from '~/i18n';
import { duringSession } from '~/platform';
import { watchWrites } from './api';
import { oneAtATime, until } from './async';
import { GlobalContext } from './globalContext';
import { logFailure } from './log';
import { askInTurn, choose } from './questions';
import { store } from './store';

/** Whether the cloud still has to get some of the user's work. */
export async function hasUnsentWork(): Promise<boolean> {
  const queued = await GlobalContext.read<unknown[]>('WorkOrders');
  return Boolean(queued?.length) || hasUnsentRecords();
}

/** Writes come in groups. This many milliseconds after the first of them one look is enough. */
const PAUSE = 1000;

/**
 * Asks the browser to keep the app's data, and warns the user as long as it may delete unsent work. Runs from a login to the
 * next, until the answered function is called.
 */
export function guardUnsentWork(email: string): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;

  async function look() {
    timer = undefined;
    const isUnsent = await hasUnsentWork();
    const others = (readNote()?.unsent ?? []).filter(user => user !== email);
    writeNote({ device: getDeviceInfo().uniqueId, unsent: isUnsent ? [...others, email] : others });
    const isAtRisk = isUnsent && !(await isDataKept());
    store.dispatch.app.setAtRisk(isAtRisk);
    if (isAtRisk) warn();
  }
  const lookSoon = () => {
    timer ??= setTimeout(
      () => look().catch(cause => logFailure('Cannot look for unsent work: ', cause)),
      PAUSE,
    );
  };
  lookSoon();
  askToKeepData()
    .catch(cause => logFailure('Cannot ask the browser to keep the data: ', cause))
    .then(lookSoon);
  const stop = watchWrites(lookSoon);
  return () => {
    stop();
    clearTimeout(timer);
  };
}

let isWarned = false;

/**
 * Once per start, as soon as no order is open and no sync is running. A sync may be sending just this work, so the user only hears
 * of what is left after it.
 */
const warn = oneAtATime(async () => {
  let isTooEarly = !isWarned;
  while (isTooEarly) {
    await duringSession(until(store.subscribe, () => !isSyncing() || undefined));
    isTooEarly = Boolean(await askInTurn(warnNow));
  }
});

/** A start first loads the store and then syncs. */
function isSyncing() {
  const { syncApp, syncAppData } = store.getState().loading.effects.app;
  return syncApp || syncAppData;
}

/** Answers whether a sync has begun meanwhile, as after the end of an order. */
async function warnNow(): Promise<boolean> {
  const isAtRisk = (await hasUnsentWork()) && !(await isDataKept());
  if (isSyncing()) return true;
  if (!isAtRisk) return false;
  isWarned = true;
  const t = getGlobalT('screens:UnsentWork');
  await tell(t('title'), t('mayBeDeleted'));
  return false;
}

/** If the browser has deleted the app's data since the last start, this tells the user whether work is lost. */
export async function tellDeletion(): Promise<void> {
  const note = readNote();
  if (!note || note.device === getDeviceInfo().uniqueId) return;
  const t = getGlobalT('screens:LostData');
  const users = note.unsent.join(', ');
  await tell(t('title'), users ? t('unsent', { users }) : t('sent'));
  writeNote();
}

/** If this user's data were damaged, the host has replaced them. */
export async function tellDamage(email: string): Promise<void> {
  const variable = `damaged~${email}`;
  if (!(await GlobalContext.read(variable))) return;
  const t = getGlobalT('screens:LostData');
  await askInTurn(() => tell(t('damage'), t('damaged')));
  await GlobalContext.clear(variable);
}

const tell = (title: string, text: string) =>
  choose(title, text, { close: { text: getGlobalT()('commons:close'), type: 'text' } });
