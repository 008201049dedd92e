import { type CallIntegrationResponse, namedRefused } from '~/platform';
import type { RecordOf } from '~/schema';
import { checkChange, IntegrationError, isSessionRefused, readResponse, reasonOf } from '../../integration';
import { toRecordId } from '../places';
import { isDeleted } from '../stamp';
import type { Refused } from './refused';
import type { Unsent, Version } from './unsent';

/** What the cloud has answered to a call. */
export interface Answer {
  sent: Unsent[];
  accepted: Unsent[];
  /** The records that the cloud names as refused. It has accepted the others of the call. */
  refused: Refused[];
  /** Why the call has failed, if the cloud names no records. Then it has accepted none of them. */
  failure?: IntegrationError;
}

/** Reads the answer to a call. Throws if the cloud refuses the session. */
export function readAnswer(sent: Unsent[], response?: CallIntegrationResponse): Answer {
  try {
    checkChange(readResponse(response));
    return { sent, accepted: sent, refused: [] };
  } catch (failure) {
    if (isSessionRefused(failure) || !(failure instanceof IntegrationError)) throw failure;
    const refused = findRefused(sent, failure);
    if (!refused.length) return { sent, accepted: [], refused, failure };
    const ids = new Set(refused.map(toRecordId));
    return { sent, accepted: sent.filter(entry => !ids.has(toRecordId(entry))), refused };
  }
}

function findRefused(sent: Unsent[], failure: IntegrationError): Refused[] {
  const named = new Map(namedRefused(failure.data).map(entry => [toRecordId(entry), entry]));
  return sent.flatMap(entry => {
    const no = named.get(toRecordId(entry));
    if (!no) return [];
    const known = toRefused(entry, no.message || reasonOf(failure));
    return { ...known, isOver: Boolean(no.isOver) || known.isOver };
  });
}

/** A record as `refused` describes it to the user. */
export function toRefused(entry: Unsent, reason: string): Refused {
  // Pictures are large.
  const { Data, ...record } = JSON.parse(entry.data);
  return { ...toVersion(entry), record, isOver: isHidden(entry, record), reason };
}

export const toVersion = ({ poolname, key, stamp, owner, assignment }: Version): Version => ({
  poolname,
  key,
  stamp,
  owner,
  assignment,
});

/** No screen shows a deleted record, nor the refused edit of an order, which is a copy of it under a key of its own. */
const isHidden = ({ poolname, key }: Version, record: RecordOf<'WorkOrder'>) =>
  isDeleted(record) || (poolname === 'WorkOrder' && key !== record.OrderId);
