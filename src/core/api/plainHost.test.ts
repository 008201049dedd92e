import { afterEach, expect, test } from 'vitest';
import { ADA, startPlainCloud, startPlainDevice } from '~tests/plainBackEnd';
import { GlobalContext } from '../globalContext';
import { Api, changeOf, save, variableOf } from '.';

let device: Awaited<ReturnType<typeof startPlainDevice>>;
afterEach(() => device.stop());

test('a joined row has an empty record where the host answers null', async () => {
  device = await startPlainDevice(startPlainCloud({ Ticket: [{ TicketId: 'leak' }] }));
  const column = Api.getTableName;
  const rows = await Api.get('Ticket', {
    joins: [
      `LEFT JOIN ${column('Address')} ON ${column('Address', 'AddressId')} = ${column('Ticket', 'AddressId')}`,
    ],
    relevantPoolJoins: ['Ticket', 'Address'],
  });
  expect(rows?.get('leak')).toEqual({ Ticket: expect.objectContaining({ TicketId: 'leak' }), Address: {} });
});

test('a killed save is undone, even if the host answers the fields of an object in another order', async () => {
  device = await startPlainDevice(startPlainCloud({ Comment: [{ CommentId: 'old', Text: 'Worn' }] }));
  const read = async () => [await GlobalContext.read('timer'), (await Api.get('Comment', 'old'))?.Text];
  const timer = { userId: ADA, orderId: 'pump', breaks: [{ start: 2, end: undefined, activity: '1' }] };
  const ends: boolean[] = [];
  while (!ends.at(-1)) {
    device.host.writesLeft = ends.length;
    const changes = [variableOf('timer', timer), changeOf('Comment', 'old', { Text: 'Replaced' })];
    ends.push(await save(changes).catch(() => false));
    await device.start();
    expect(await read()).toEqual(ends.at(-1) ? [timer, 'Replaced'] : [undefined, 'Worn']);
  }
  expect(ends).toHaveLength(5);
});
