/*
 * Checks that a timer which ended while the user was logged out is offered for booking, although
 * its order now belongs to someone else. The test starts a timer, stores an end for it, logs out,
 * reassigns the order in the simulated cloud and logs in again. It then looks at the question and
 * at the booked time.
 */
import { afterEach, expect, it } from 'vitest';
import { Api, save } from '~/core/api';
import { registerDialogs } from '~/core/dialogs';
import { logIn } from '~/core/login';
import { timerChangeOf } from '~/models/orders/inWork/storedTimer';
import { registerBookingOffer, type Timer } from '~/models/orders/inWork/time';
import { ActivityTypes, MobileStatuses } from '~/schema';
import { PASSWORD } from '~tests/device';
import { startWithOrder } from '~tests/order';
import { offerEndedTime } from './offerEndedTime';

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

it("asks about the time of an order by its title, also if the order is no longer the user's", async () => {
  const north = { OrganizationId: 'north' };
  const assignment = { OrderId: 'lamp', UserId: 'ada@example.com', ...north };
  app = await startWithOrder({
    WorkOrder: [{ OrderId: 'lamp', OrderTypeId: 'REPAIR', ...north }],
    WorkOrderSchedulingAssignment: [{ WorkOrderSchedulingAssignmentId: 'lamp-ada', ...assignment }],
    ActivityType: [{ ActivityTypeId: ActivityTypes.TRAVEL_TO, Format: 'TIME_FIELD_NUMBER', Unit: 'KM' }],
  });
  registerBookingOffer(offerEndedTime);
  const asked: string[] = [];
  let book: (() => unknown) | undefined;
  registerDialogs({
    showAlert(title, _, buttons) {
      asked.push(title);
      // Keeps the handler of the last button, which is the one for booking, so the test can first
      // check the title and then press it.
      book = buttons?.at(-1)?.onPress;
    },
  });
  const { dispatch, getState } = app.store;
  await dispatch.time.startTime(MobileStatuses.TRAVEL_TO);
  // 3,600,000 milliseconds ago, so the timer has run for an hour.
  const timestamp = Date.now() - 3_600_000;
  await save([await timerChangeOf({ ...(getState().time as Timer), timestamp })]);
  await dispatch.app.logoutUser();

  const { records } = app.device.cloud;
  const given = records.get('WorkOrderSchedulingAssignment', 'pump-ada');
  // The change is made in the cloud while Ada is logged out, so her device learns of it with the
  // next login and sync.
  records.put('WorkOrderSchedulingAssignment', { ...given, UserId: 'bob@example.com' });
  await logIn({ email: 'ada@example.com', password: PASSWORD });
  await app.sync();
  await expect.poll(() => asked).toEqual(['pump - Mend the pump']);

  // The timer has measured an hour, but no kilometres.
  book?.();
  const times = async () => [...((await Api.get('TimeConfirmation'))?.values() ?? [])];
  await expect.poll(times).toMatchObject([{ OrderId: 'pump', Duration: '', Unit: 'KM' }]);
});
