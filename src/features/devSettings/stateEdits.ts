import { dateTime } from '~/core/dateTime';
import { deepClone } from '~/core/helpers/lists';
import { hideSecrets, isSecret } from '~/core/secrets';
import { store } from '~/core/store';
import type { Path } from '~/device/StateTree';

type Holder = Record<string | number, unknown>;

/** The store itself changes these. */
const fixed: unknown[] = ['loading', 'debug'];

export const readState = (path: Path) =>
  path.reduce<unknown>((value, key) => (value as Holder | undefined)?.[key], store.getState());

/** Credentials are neither shown nor edited. */
export const canEdit = (path: Path) => !fixed.includes(path[0]) && !path.some(key => isSecret(String(key)));

/** Changes the entry at this path in the state of its model. Nothing happens if the entry is gone meanwhile. */
function edit([model, ...path]: Path, change: (holder: Holder, key: string | number) => void) {
  const key = path.pop();
  if (model === undefined || key === undefined) return;
  const state = deepClone(readState([model]));
  const holder = path.reduce<unknown>((value, key) => (value as Holder | undefined)?.[key], state);
  if (typeof holder !== 'object' || holder === null || !(key in holder)) return;
  change(holder as Holder, key);
  store.dispatch({ type: `${model}/dev_set`, payload: state });
}

export const setEntry = (path: Path, value: unknown) =>
  edit(path, (holder, key) => {
    holder[key] = value;
  });

export const deleteEntry = (path: Path) =>
  edit(path, (holder, key) => {
    if (Array.isArray(holder)) holder.splice(Number(key), 1);
    else delete holder[key];
  });

/** Whether the value is a number of milliseconds since 1970, not a count or a coordinate. */
export const isTimeStamp = (value: unknown): value is number =>
  Number.isInteger(value) && String(value).length >= 12 && dateTime(value as number).isValid();

/** Pictures are texts, too. */
const LONGEST = 300;

export function toText(value: unknown, path: Path) {
  if (path.some(key => isSecret(String(key)))) return '***';
  if (isTimeStamp(value)) {
    const date = dateTime(value);
    return `${value} - ${date.toDateFormat()} : ${date.toTimeFormat()}`;
  }
  const text = String(value);
  return hideSecrets(text.length > LONGEST ? `${text.slice(0, LONGEST)}…` : text);
}
