import { afterEach, expect, it } from 'vitest';
import { Api } from '~/core/api';
import { TimeConfirmationField } from '~/schema';
import { startWithOrder } from '~tests/order';

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

const [ADA, BOB] = [{ Email: 'ada@example.com' }, { Email: 'bob@example.com' }] as const;
const { TIME_FIELD_RANGE } = TimeConfirmationField;
const at = (text: string) => new Date(text).getTime();

const repair = {
  formId: 'form',
  ActivityType: '1',
  Type: TIME_FIELD_RANGE,
  Date: at('2026-03-05T11:11:11'),
  StartDate: at('2026-03-07T08:00'),
  EndDate: at('2026-03-07T10:30'),
  Users: [ADA, BOB],
};

const readAll = async () => [...((await Api.get('TimeConfirmation'))?.values() ?? [])];

it('books the time of two people', async () => {
  app = await startWithOrder();
  await app.store.dispatch.timeConfirmations.addTimeConfirmation(repair);
  const own = {
    StartDate: at('2026-03-05T08:00'),
    EndDate: at('2026-03-05T10:30'),
    Duration: '150',
    OrderId: 'pump',
  };
  expect(await readAll()).toMatchObject([
    { ...own, UserId: ADA.Email },
    { ...own, UserId: BOB.Email },
  ]);
});
