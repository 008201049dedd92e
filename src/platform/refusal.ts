import { formOf, isNo, type PoolName, toList } from '~/schema';

/** The HTTP statuses of a cloud or a gateway that has no time for a request. They tell nothing about its content. */
export const busyStatuses = [408, 429, 502, 503, 504];

/** A list can have an answer for each record. */
export const answersIn = (answer: unknown): unknown[] => [toList(answer)].flat();

/**
 * Whether a cloud has refused a change although it reports a success: then it answers `false`, an error or what it has refused. Any
 * other answer is a success, also an empty one or the stored record.
 */
export function isHiddenRefusal(answer: unknown): boolean {
  const { error, errors, hasError, refused, status, success } = fieldsOf(answer);
  return (
    ['false', 'fail', 'error'].includes(String(status).toLowerCase()) ||
    Number(status) >= 300 ||
    String(answer) === 'false' ||
    isNo(success) ||
    [error, errors, hasError, refused].some(isGiven)
  );
}

/** An empty text, list or record in the place of an error means that there is none, and so do 0 and "false". */
const isGiven = (error: unknown): boolean =>
  typeof error === 'object' ? Object.values(error ?? {}).some(isGiven) : Boolean(error) && !isNo(error);

/** The reason that a cloud gives in such an answer. */
export function reasonIn(answer: unknown): string | undefined {
  const { error, errorMessage, errors, message } = fieldsOf(answer);
  return [message, errorMessage, error, errors].map(textIn).find(Boolean);
}

/** Some clouds put the text of an error into a record or a list. */
function textIn(error: unknown): string | undefined {
  if (typeof error !== 'object') return typeof error === 'string' ? error : undefined;
  const { message, ...others } = fieldsOf(error);
  return [message, ...Object.values(others)].map(textIn).find(Boolean);
}

/** Some clouds begin all names with a capital. But `Status` is left out, since it can be that of a stored record. */
function fieldsOf(answer: unknown): Record<string, unknown> {
  const { Status, ...fields } = Object(answer);
  return Object.fromEntries(
    Object.entries(fields).map(([name, value]) => [name.charAt(0).toLowerCase() + name.slice(1), value]),
  );
}

const toAnswer = formOf<{
  refused?: { poolname: PoolName; key: string; message?: string; isOver?: boolean }[];
}>({ refused: [{ poolname: 'text', key: 'text', message: 'text', isOver: 'flag' }] });

/** The records that the cloud names as refused. It has accepted the others of the call. */
export const namedRefused = (answer: unknown) =>
  answersIn(answer).flatMap(entry => toAnswer(entry)?.refused ?? []);
