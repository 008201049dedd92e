import type { IntegrationCallData } from '~/platform';
import type { IntegrationResult } from '../protocol';
import type { Account } from './account';
import type { Upload } from './pools';

/**
 * Sends records, and notes which of them the cloud accepts. The app notes that, too, but it hears no answer after a logout, and
 * can be closed just before it has noted one. Then it sends these records again. So this leaves out what was accepted.
 */
export async function upload(
  { ask, transfer, holdings: { pools } }: Account,
  calls: IntegrationCallData[],
): Promise<IntegrationResult[]> {
  const results = calls.map((): IntegrationResult => ({ status: 200 }));
  const left = calls.flatMap(({ integrationInName: name, payload }, call) => {
    const given = payload as Upload[];
    const entries = given.filter(entry => !pools.isAccepted(entry));
    return given.length && !entries.length ? [] : { call, name, entries };
  });
  if (!left.length) return results;
  const asked = left.map(({ name, entries }) => ({ name, payload: pools.dated(entries) }));
  const answer = await transfer(() =>
    ask('integrations', { calls: asked }, undefined, answer =>
      pools.accept(
        left.flatMap(({ entries }, index) => acceptedOf(entries, answer.body?.results[index] ?? answer)),
      ),
    ),
  );
  // The cloud refuses the session.
  if (!answer.body) return calls.map(() => answer);
  for (const [index, { call }] of left.entries())
    results[call] = answer.body.results[index] as IntegrationResult;
  return results;
}

/** The records of a call that the cloud has accepted. It can refuse single ones and accept the others. */
function acceptedOf(entries: Upload[], result: IntegrationResult): Upload[] {
  if (result.status < 300) return entries;
  const { refused } = (result.data ?? {}) as { refused?: Upload[] };
  if (!refused) return [];
  return entries.filter(
    ({ poolname, key }) => !refused.some(other => other.poolname === poolname && other.key === key),
  );
}
