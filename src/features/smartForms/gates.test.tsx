/*
 * Checks which screen stands before the start of work, depending on the permits of a task.
 * Importing the routes is what registers the gates, so the test needs that import though it uses
 * no name from it.
 */
import { expect, onTestFinished, test } from 'vitest';
import { ERoute, MobileStatuses } from '~/schema';
import { startWithOrder } from '~tests/order';
import { gates } from '../orders/rules/places';
import './routes';

test('permits hold the work, also if they could not be loaded', async () => {
  const ids = ['HEAT', 'POWER'];
  const app = await startWithOrder({ SmartForm: ids.map(SmartFormId => ({ SmartFormId })) });
  onTestFinished(() => app.stop());
  const { cloud } = app.device;
  // Reads the state anew on each call, so it can be asked again after every sync.
  const findGate = () =>
    gates.get(['permitForms']).map(find => find(app.store.getState(), MobileStatuses.IN_PROGRESS));
  const permit = async (...WorkPermitSmartFormIds: string[]) => {
    cloud.records.put('WorkOrderTask', {
      ...cloud.records.get('WorkOrderTask', 'pump-0010'),
      WorkPermitSmartFormIds,
    });
    await app.sync();
  };
  // The request for the forms fails on purpose. As nothing is loaded, the gate must lead to the
  // list rather than let the work begin.
  app.device.broken.add('queryBusinessObjects');
  await app.store.dispatch.smartForm.getOrderSmartForm().catch(() => undefined);
  expect(findGate()).toMatchObject([{ name: ERoute.SMARTFROM_LIST, params: { mode: 'WORK_PERMIT' } }]);

  app.device.broken.clear();
  await permit();
  expect(findGate()).toEqual([undefined]);
  // One unfinished permit opens directly and unlocked. Its id joins order, task and form.
  await permit('HEAT');
  expect(findGate()).toMatchObject([
    { name: ERoute.SMARTFROM, params: { smartFormDataId: 'pump~pump-0010~HEAT', isLocked: false } },
  ]);
  await permit(...ids);
  expect(findGate()).toMatchObject([{ name: ERoute.SMARTFROM_LIST }]);
});
