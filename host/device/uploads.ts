import { answersIn, type IntegrationCallData, isHiddenRefusal, namedRefused } from '~/platform';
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
  // Without results the cloud has refused the session, or all that was sent now.
  for (const [index, { call }] of left.entries()) results[call] = answer.body?.results[index] ?? answer;
  return results;
}

/** The records of a call that the cloud has accepted. It can refuse single ones and accept the others. */
function acceptedOf(entries: Upload[], { status, data }: IntegrationResult): Upload[] {
  if (status < 300 && !answersIn(data).some(isHiddenRefusal)) return entries;
  const refused = namedRefused(data);
  const accepted = entries.filter(
    ({ poolname, key }) => !refused.some(other => other.poolname === poolname && other.key === key),
  );
  // If it names none of them, it has refused all.
  return accepted.length < entries.length ? accepted : [];
}
