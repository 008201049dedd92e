/*
 * Tells uploads and logins from other integration calls by their name, and wraps a result in the
 * response that the app expects.
 */
import type { CallIntegrationResponse, HostCalls, IntegrationCallData, Json } from '~/platform';
import type { IntegrationResult } from '../protocol';

export type IntegrationCalls = Parameters<HostCalls['SyncManager']['callIntegrationWithAppname']>[0];

export const parse = <Value>(text: Json<Value>): Value => JSON.parse(text);

export const isUpload = ({ integrationInName }: IntegrationCallData) =>
  integrationInName === 'create-update-bo';

export const isLogin = ({ integrationInName }: IntegrationCallData) => integrationInName === 'login-user';

/**
 * hasError stays false whatever the status is, so the outcome has to be read from responseObject.
 */
export const toResponse = ({ status, message, data }: IntegrationResult): CallIntegrationResponse => ({
  integrationCallResult: { hasError: false, errorMessage: '', responseObject: { status, message, data } },
});
