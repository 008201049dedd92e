import type { IntegrationCallData } from '~/platform';
import type { IntegrationResult } from '../protocol';
import type { Account } from './account';
import type { Upload } from './pools';

/**
 * The size of a request in characters, unless a single record is larger. So a slow line gets it across in time, and
 * little is lost with a request that fails.
 */
const SIZE = 500_000;

/**
 * Sends records piece by piece. Each that the cloud accepts counts at once: if the connection breaks, the app is closed or
 * the user logs out, the next upload sends only the rest.
 */
export async function upload(
  { ask, transfer, holdings: { pools } }: Account,
  calls: IntegrationCallData[],
): Promise<IntegrationResult[]> {
  const results = calls.map((): IntegrationResult[] => []);
  const pieces = calls.flatMap(({ integrationInName: name, payload }, call) => {
    const given = payload as Upload[];
    const left = given.filter(entry => !pools.hasArrived(entry));
    return (given.length ? divide(left, sizeOf) : [given]).map(entries => ({ call, name, entries }));
  });
  for (const request of divide(pieces, ({ entries }) => sum(entries.map(sizeOf)))) {
    const asked = request.map(({ name, entries }) => ({ name, payload: pools.dated(entries) }));
    const answer = await transfer(() =>
      ask('integrations', { calls: asked }, undefined, answer =>
        pools.accept(
          request.flatMap(({ entries }, index) => acceptedOf(entries, answer.body?.results[index] ?? answer)),
        ),
      ),
    );
    // The cloud refuses the session.
    if (!answer.body) return calls.map(() => answer);
    for (const [index, { call }] of request.entries())
      results[call]?.push(answer.body.results[index] as IntegrationResult);
  }
  return results.map(join);
}

const sizeOf = ({ data }: Upload) => data.length;
const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0);

function divide<Entry>(entries: Entry[], sizeOf: (entry: Entry) => number): Entry[][] {
  const parts: Entry[][] = [];
  let size = Number.POSITIVE_INFINITY;
  for (const entry of entries) {
    size += sizeOf(entry);
    if (size > SIZE) {
      parts.push([]);
      size = sizeOf(entry);
    }
    parts.at(-1)?.push(entry);
  }
  return parts;
}

const refusedIn = ({ data }: IntegrationResult) => (data as { refused?: Upload[] } | undefined)?.refused;

/** The records of a call that the cloud has accepted. It can refuse single ones and accept the others. */
function acceptedOf(entries: Upload[], result: IntegrationResult): Upload[] {
  if (result.status < 300) return entries;
  const refused = refusedIn(result);
  if (!refused) return [];
  return entries.filter(
    ({ poolname, key }) => !refused.some(other => other.poolname === poolname && other.key === key),
  );
}

/** The result of a call whose records were sent in several pieces. */
function join(results: IntegrationResult[]): IntegrationResult {
  const failed = results.filter(({ status }) => status >= 300);
  const [first] = failed;
  if (!first) return { status: 200 };
  const refused = failed.map(refusedIn);
  // A piece that was refused as a whole stands for all.
  const whole = failed[refused.indexOf(undefined)];
  if (whole) return whole;
  return {
    ...first,
    message: failed.map(({ message }) => message).join(' '),
    data: { refused: refused.flat() },
  };
}
