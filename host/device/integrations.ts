import type { CallIntegrationResponse, HostCalls, IntegrationCallData, Json } from '~/platform';
import type { IntegrationResult } from '../protocol';
import type { Upload } from './pools';

export type IntegrationCalls = Parameters<HostCalls['SyncManager']['callIntegrationWithAppname']>[0];

export const parse = <Value>(text: Json<Value>): Value => JSON.parse(text);

export const isUpload = ({ integrationInName }: IntegrationCallData) =>
  integrationInName === 'create-update-bo';

export const isLogin = ({ integrationInName }: IntegrationCallData) => integrationInName === 'login-user';

/** The records of an upload that the cloud has accepted. It can refuse single records and accept the others. */
export function acceptedOf(call: IntegrationCallData, result?: IntegrationResult): Upload[] {
  if (!isUpload(call) || !result) return [];
  const { status, data } = result;
  const uploads = call.payload as Upload[];
  if (status < 300) return uploads;
  const refused = (data as { refused?: Upload[] } | undefined)?.refused;
  if (!refused) return [];
  return uploads.filter(
    ({ poolname, key }) => !refused.some(no => no.poolname === poolname && no.key === key),
  );
}

export const toResponse = ({ status, message, data }: IntegrationResult): CallIntegrationResponse => ({
  integrationCallResult: { hasError: false, errorMessage: '', responseObject: { status, message, data } },
});
