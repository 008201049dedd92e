type Values = Record<string, unknown>;

/** One value as the user saw it, as the user has left it, and as it is now. */
export interface Versions<Value = unknown> {
  seen?: Value;
  given?: Value;
  held?: Value;
}

/**
 * Answers the present value together with what the user has changed about it, or undefined if it is gone. `times` are those
 * of the records that contain the versions.
 */
export type Join = (versions: Versions, times: Versions<number>) => unknown;

type Named = { readonly [name: string]: Join };

const isList = (value: unknown): value is unknown[] => Array.isArray(value);
const isRecord = (value: unknown): value is Values => typeof value === 'object' && !!value && !isList(value);
const isEmpty = (value: unknown) => (value ?? '') === '' || (isList(value) && !value.length);

/** An empty value means the same as a missing one. */
const isSame = (one: unknown, other: unknown) =>
  (isEmpty(one) && isEmpty(other)) || JSON.stringify(one) === JSON.stringify(other);

const areAll = ({ seen, given, held }: Versions, is: (value: unknown) => boolean) =>
  [seen, given, held].every(value => value === undefined || is(value));

/** A value that is replaced as a whole. Removing it doesn't undo what somebody else has changed meanwhile. */
export const whole: Join = ({ seen, given, held }) => {
  if (isSame(given, seen)) return held ?? (isEmpty(given) ? given : undefined);
  return given === undefined && !isSame(held, seen) ? held : given;
};

/** A record whose fields change one by one. Those that aren't named are replaced as a whole. */
export const fields =
  (named: Named = {}): Join =>
  (versions, times) => {
    const { seen, given, held } = versions as Versions<Values>;
    const isRemoved = seen && (!given || !held) && isSame(seen, given ?? held);
    if (isRemoved || !areAll(versions, isRecord)) return whole(versions, times);
    const joined = { ...held };
    for (const name of new Set([...Object.keys(given ?? {}), ...Object.keys(named)])) {
      // If somebody has removed the record, all of it comes back with the user's change.
      const before = held && seen?.[name];
      // A field that is missing in the user's version hasn't been changed.
      const after = given && name in given ? given[name] : before;
      const value = (named[name] ?? whole)({ seen: before, given: after, held: held?.[name] }, times);
      if (value === undefined) delete joined[name];
      else joined[name] = value;
    }
    return joined;
  };

/**
 * A list or a map whose entries change one by one. Those of a list are told apart by their field `key`, or by their content
 * if they have none: what one person has added stays, and what one has removed goes.
 */
export const entries =
  (key = '', join: Join = fields()): Join =>
  (versions, times) => {
    if (!areAll(versions, isList) && !areAll(versions, isRecord)) return whole(versions, times);
    const seen = byId(versions.seen, key);
    const given = byId(versions.given, key);
    const held = byId(versions.held, key);
    const joined = new Map<string, unknown>();
    for (const id of [...held.keys(), ...given.keys()]) {
      const entry = join({ seen: seen.get(id), given: given.get(id), held: held.get(id) }, times);
      if (entry !== undefined) joined.set(id, entry);
    }
    const ids = [...held.keys()].filter(id => joined.has(id));
    // A new entry comes first or behind the same one as in the user's list, and else at the end.
    [...given.keys()].forEach((id, place, all) => {
      if (held.has(id) || !joined.has(id)) return;
      const before = ids.indexOf(all[place - 1] ?? '');
      ids.splice(!place || before >= 0 ? before + 1 : ids.length, 0, id);
    });
    return isRecord(versions.given ?? versions.held)
      ? Object.fromEntries(ids.map(id => [id, joined.get(id)]))
      : ids.map(id => joined.get(id));
  };

function byId(value: unknown, key: string): Map<string, unknown> {
  if (!isList(value)) return new Map(Object.entries((value ?? {}) as Values));
  const found = new Map<string, unknown>();
  for (const entry of value) {
    const id = JSON.stringify((isRecord(entry) && entry[key]) || entry);
    // A list can contain the same entry twice.
    let count = 1;
    while (found.has(`${id} ${count}`)) count++;
    found.set(`${id} ${count}`, entry);
  }
  return found;
}

/** A record that changes as a whole and contains the time of that. Of two changes the later counts. */
export const timed: Join = (versions, times) => findLatest(versions as Versions<Values>, times, 'TimeStamp');

/** The answer to a question. Its values and its comment change one by one, and it contains the times of both. */
export const timedAnswer: Join = (versions, times) => {
  const answers = versions as Versions<Values>;
  const values = findLatest(answers, times, 'ValuesTimeStamp', ['Values', 'Validity']);
  const comment = findLatest(answers, times, 'CommentTimeStamp', ['Comment']);
  if (!values && !comment) return undefined;
  // One of the two can be gone while the other stays.
  const { Values, Validity, ValuesTimeStamp, Comment, CommentTimeStamp, ...others } = {
    ...answers.held,
    ...answers.given,
  };
  return { ...others, ...values, ...comment };
};

/** The same for a smart form. The rows of a repeated group change one by one. */
export const timedFormAnswer: Join = (versions, times) => {
  const answer = timedAnswer(versions, times) as Values | undefined;
  const answers = [versions.seen, versions.given, versions.held] as ({ Values?: unknown } | undefined)[];
  const hasRows = answers.some(answer => isList(answer?.Values) && answer.Values.some(isList));
  if (!answer || !hasRows) return answer;
  const { Values } = fields({ Values: entries() })(versions, times) as Values;
  return { ...answer, Values };
};

/**
 * Answers the version that was changed last, with its time in the field `time`. With `names` only these fields count. A
 * version without a time counts with that of its record. If its first field is empty, nobody has entered anything yet, or
 * somebody has cleared it: that counts less than whatever somebody else has entered meanwhile.
 */
function findLatest(
  versions: Versions<Values>,
  times: Versions<number>,
  time: string,
  names?: string[],
): Values | undefined {
  const [seen, given, held] = (['seen', 'given', 'held'] as const).map(version => {
    const value = versions[version];
    if (!value) return undefined;
    const { [time]: changedOn, ...others } = value;
    const content = names ? Object.fromEntries(names.map(name => [name, others[name]])) : others;
    // The other fields follow from the first one.
    const entered = names ? content[names[0] ?? ''] : content;
    const isEntered = !names || !isEmpty(entered);
    return { content, entered, changedOn, time: Number(changedOn ?? (isEntered && times[version])) || 0 };
  });
  const isChanged = (version: typeof seen) =>
    !version !== !seen ||
    !isSame(version?.entered, seen?.entered) ||
    (version?.changedOn && version.time !== seen?.time);
  const isLater = !held || (given && given.time >= held.time);
  const latest = !isChanged(given) || (isChanged(held) && !isLater) ? held : given;
  return latest && { ...latest.content, ...(latest.time && { [time]: latest.time }) };
}
