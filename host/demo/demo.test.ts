/*
 * Checks the demo data as a whole, once `createCloud` has loaded it. One test walks through the
 * nested fields of the records and looks up the ids that it recognises as references. The other
 * asks `accessOf` which orders concern a user, and compares their numbers with a fixed list. A
 * change of the demo data can thus fail here through an id that leads nowhere, or through an order
 * that reaches another user than before.
 */
import { expect, test } from 'vitest';
import { type PoolName, schema } from '~/schema';
import { createCloud } from '../cloud';
import { accessOf } from '../cloud/access';
import { demo } from '.';
import { AYLIN, JONAS, LENA, MARTA } from './people';

const { records } = createCloud(demo);

/**
 * Fields whose name differs from the pool of the records that they refer to. Others, such as `AssetIds`, name their
 * pool.
 */
const references: Record<string, PoolName> = {
  ActivityType: 'ActivityType',
  AdditionalUserIds: 'User',
  AssetAttributes: 'AssetAttribute',
  AssetLocationId: 'Asset',
  BusinessPartnerContactId: 'BusinessPartner',
  BusinessPartnerRole: 'BusinessPartnerRole',
  CommentType: 'CommentType',
  CreatedBy: 'User',
  EvaluationType: 'EvaluationType',
  OrderId: 'WorkOrder',
  OrderTypes: 'OrderType',
  Organizations: 'Organization',
  PriorityId: 'Priority',
  Priorities: 'Priority',
  ProductForms: 'CheckList',
  QuestionId: 'SmartFormQuestion',
  RelevantOrderTypes: 'OrderType',
  SectionId: 'SmartFormSection',
  SentBy: 'User',
  SentTo: 'User',
  StorageLocation: 'StorageLocation',
  SuperiorAssetId: 'Asset',
  TaskId: 'WorkOrderTask',
  TaskIds: 'WorkOrderTask',
  TemplateTextIds: 'TemplateTexts',
  TicketType: 'TicketType',
  TicketTypes: 'TicketType',
  WorkCompleteCheckListIds: 'CheckList',
  WorkPermitCheckListIds: 'CheckList',
  WorkTypes: 'WorkType',
};

/** Fields that look like the key of a record but hold a code. */
const codes = ['AssetStatusId', 'AssetTypeId', 'StatusId', 'TeamRoleId'];

test('every reference leads to a record', () => {
  const missing: string[] = [];
  let found = 0;

  // Calls itself for nested objects and arrays. `from` stays the pool of the outermost record, so
  // that the message tells where to look.
  function follow(value: unknown, from: string) {
    if (typeof value !== 'object' || !value) return;
    for (const [name, held] of Object.entries(value)) {
      if (codes.includes(name)) continue;
      // An `ObjectId` can lead to different pools, so the `ObjectType` beside it decides.
      // Otherwise the table comes first, and then the name without its ending: `AssetIds` gives
      // `Asset`.
      const pool = name.endsWith('ObjectId')
        ? (value as Record<string, PoolName>)[name.replace(/Id$/, 'Type')]
        : (references[name] ?? name.replace(/Ids?$/, ''));
      // Wrapping and flattening lets a single id and a list of ids take the same path.
      for (const id of [held].flat()) {
        if (typeof id !== 'string' || !id || !pool || !(pool in schema) || pool === name) follow(id, from);
        else if (records.get(pool as PoolName, id)) found++;
        else missing.push(`${from}: ${name} ${id}`);
      }
    }
  }
  for (const [pool, list] of Object.entries(demo.records)) for (const record of list) follow(record, pool);

  // The office hasn't entered this pump yet.
  expect(missing).toEqual(['WorkOrder: AssetId WW-PUMP-9']);
  // If the walk skipped most fields, `missing` could still look right. The count shows that
  // references were really followed.
  expect(found).toBeGreaterThan(500);
});

test.each([
  [LENA, '4689 4698 4701 4705 4711 4712 4713 4720 4721 4722 4730 4731'],
  [JONAS, '4712 4713 4720 4730 4731'],
  [MARTA, '4722 4730 4731 5103'],
  [AYLIN, '5101 5102 5103'],
])('%s gets the right orders', (user, numbers) => {
  const concerns = accessOf(user, records);
  const orders = records.list('WorkOrder').filter(order => concerns('WorkOrder', order.OrderId ?? '', order));
  // Compares strings, which agrees with the order of the numbers while all have four digits.
  // Orders from 6000 up, such as 6300 in forms.ts, stay out of the expected lists.
  const usual = orders.map(order => order.ExternalId ?? '').filter(number => number < '6000');
  expect(usual.sort()).toEqual(numbers.split(' '));
});
