/*
 * Checks what reaches the host when the managers are used, and what the query builders produce. A
 * fake host on `globalThis` records each call and answers at once, so a test sends something and
 * then compares the recorded list. The last two tests work on plain values and need no host.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import {
  BOQueryBuilder,
  BOQueryUtils,
  BundleManager,
  ClientContext,
  type HostBridge,
  type HostCall,
  IntegrationCallDataBuilder,
  SyncManager,
  SyncType,
} from '.';

let calls: HostCall[];
beforeEach(() => {
  // A new list for each test, as the tests compare the whole list and would otherwise see earlier
  // calls.
  calls = [];
  const bridge: Partial<HostBridge> = {
    call(call, onSuccess) {
      calls.push(call);
      // Answers at once with undefined, so that awaiting a method ends. `downloadBlob` then
      // resolves to undefined too.
      onSuccess(undefined);
    },
  };
  globalThis.hostBridge = bridge as HostBridge;
});

describe('calls to the host', () => {
  // Has no application name on purpose: the row for `downloadBlob` expects the null that is filled
  // in.
  const key = { containername: 'Default', path: 'USER/', filename: 'ada.png' };
  // Each row holds the host's method name, which is also the test's title, then the call to make
  // and the parameters expected from it.
  test.each<[string, () => Promise<unknown>, Record<string, unknown> | undefined]>([
    ['isNetworkAvailable', () => SyncManager.isNetworkAvailable(), undefined],
    ['startSync', () => SyncManager.startSync(SyncType.FullSync), { syncType: 1, syncOptions: null }],
    [
      'startSync',
      () => SyncManager.startSync(SyncType.UploadOnly, { clientContext: ClientContext.CurrentApplication }),
      { syncType: 2, syncOptions: '{"clientContext":1}' },
    ],
    [
      'callIntegrationWithAppname',
      () => SyncManager.callIntegration(),
      { integrationCallDatas: '[]', syncNewAssignments: false, syncOptions: null },
    ],
    [
      'callIntegrationsWithAppname',
      () =>
        SyncManager.callIntegrations(
          [new IntegrationCallDataBuilder('read').setPayload({ a: 1 }).build()],
          true,
        ),
      {
        integrationCallDatas:
          '[{"payload":{"a":1},"parameters":null,"headers":null,"responseKey":null,"applicationname":null,"integrationInName":"read","thingId":0}]',
        syncNewAssignments: true,
        syncOptions: null,
      },
    ],
    [
      'downloadBlob',
      () => SyncManager.downloadBlob(key),
      { ...key, applicationname: null, asBase64: false, syncOptions: null },
    ],
    ['getBundleVersion', () => BundleManager.getBundleVersion(), { bundlename: null, applicationname: null }],
    ['callBundle', () => BundleManager.callBundle('veskel'), { bundlename: 'veskel' }],
  ])('%s', async (method, send, parameters) => {
    await send();
    // `toEqual` ignores undefined fields. That is why the row for `callBundle` lists only
    // `bundlename`, although two more parameters are passed as undefined. The manager's name is
    // only checked to be a text.
    expect(calls).toEqual([{ version: 2, manager: expect.any(String), method, parameters }]);
  });
});

test('syncs and integrations for a bundle or a module are refused without asking the host', async () => {
  const bundle = { clientContext: ClientContext.CurrentBundle };
  const text = (method: string, context: number) =>
    `ClientContext value=${context} is not supported in ${method}().`;
  // `toBe` fits because the rejection is a plain string. An `Error` with the same text would fail
  // here.
  await expect(SyncManager.startSync(SyncType.FullSync, bundle)).rejects.toBe(text('startSync', 2));
  await expect(SyncManager.callIntegration(null, false, bundle)).rejects.toBe(text('callIntegration', 2));
  await expect(
    SyncManager.callIntegrations([], false, { clientContext: ClientContext.CurrentModule }),
  ).rejects.toBe(text('callIntegrations', 3));
  // Shows that the check runs before `ask`: not one of the three calls was recorded.
  expect(calls).toEqual([]);
});

test('a builder chains its setters, shows its fields and builds copies', () => {
  const builder = new BOQueryBuilder('WorkOrder').setSelection('OrderId = ?').setSelectionArgs(['1']);
  const built = builder.build();
  // Set after `build()`, so the expected `limit: null` below proves that the built query is
  // separate from its builder.
  builder.setLimit('10');
  expect(builder.limit).toBe('10');
  expect(built).toEqual({
    applicationname: null,
    poolname: 'WorkOrder',
    thingId: 0,
    key: null,
    distinct: false,
    columns: null,
    joins: null,
    selection: 'OrderId = ?',
    selectionArgs: ['1'],
    groupBy: null,
    having: null,
    orderBy: null,
    limit: null,
    keys: null,
  });
});

test('names for SQL', () => {
  // Only the table is quoted. The column after the dot stays as it was given.
  expect(BOQueryUtils.createExpression('T1', 'OrderId')).toBe('"T1".OrderId');
  expect(BOQueryUtils.createExpression('T1')).toBe('"T1"');
  expect(BOQueryUtils.quoteColumnname('OrderId')).toBe('"OrderId"');
  // Numeric enums also map back from number to name. Counted from `EmptySync` as 0, this entry is
  // 5, so a changed order would be noticed.
  expect(SyncType[5]).toBe('DownloadBusinessObjectsOnly');
});
