import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { Api } from '~/core/api';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute } from '~/schema';
import { startWithOrder } from '~tests/order';
import { getRoute, showScreens } from '~tests/showScreens';
import { MeasurementPointsScreen } from './MeasurementPointsScreen';

const { ASSETS, MEASUREMENT_POINTS } = ERoute;
const names = ['Flow', 'Heat', 'Level', 'Pressure'];
const field = (name: string) => page.getByRole('textbox', { name });

/** Tells which fields are drawn again while `act` runs: React then gives their elements new properties. */
async function findDrawn(act: () => Promise<void>) {
  const read = () =>
    names.map(name => {
      const element = field(name).element();
      const key = Object.keys(element).find(key => key.startsWith('__reactProps$'));
      return Reflect.get(element, key ?? 'missing');
    });
  const before = read();
  await act();
  const after = read();
  return names.filter((_, place) => before[place] !== after[place]);
}

async function open() {
  const app = await startWithOrder({
    MeasuringDefinition: names.map(name => ({
      MeasuringDefinitionId: name,
      ObjectId: 'MOTOR',
      Description: name,
      HasUpperLimit: true,
      UpperLimit: 10,
      PriorMeasurements: [{ CapturedValue: '7', Unit: 'bar', Date: 0 }],
    })),
  });
  onTestFinished(() => app.stop());
  // Otherwise the screen's own load could draw its rows again at any time.
  await app.store.dispatch.measuringDefinitions.getMeasuringDefinitions(['MOTOR']);
  await showScreens(app.store, ASSETS, { [MEASUREMENT_POINTS]: MeasurementPointsScreen });
  navigationRef.navigate(MEASUREMENT_POINTS, { assetId: 'MOTOR' });
  return app;
}

test('a key draws only its own row again, and each row knows what the others and a sync have changed', async () => {
  const app = await open();
  await field('Heat').fill('2');
  await field('Flow').fill('1');
  expect(await findDrawn(() => field('Flow').fill('12'))).toEqual(['Flow']);
  await expect.element(page.getByText('Flow must be less than 10')).toBeVisible();

  // A colleague reads the level meanwhile.
  app.device.cloud.records.put('MeasuringDocument', {
    MeasuringDocumentId: 'read',
    MeasuringDefinitionId: 'Level',
    WorkOrderSchedulingAssignmentId: 'pump-ada',
    CapturedValue: '5',
  });
  await app.sync();
  await expect.element(field('Level')).toHaveValue('5');
  await field('Level').fill('');
  await field('Pressure').fill('4');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect.poll(getRoute).toBe(ASSETS);
  const stored = [...((await Api.get('MeasuringDocument'))?.values() ?? [])];
  const readings = stored.map(({ MeasuringDefinitionId, CapturedValue }) => [
    MeasuringDefinitionId,
    CapturedValue,
  ]);
  expect(readings.sort()).toEqual([
    ['Flow', '12'],
    ['Heat', '2'],
    ['Pressure', '4'],
  ]);
});

test('an earlier reading from an unknown day names none', async () => {
  await open();
  await page.getByRole('button', { name: 'Show last values' }).first().click();
  await expect.element(page.getByRole('dialog').getByText('bar')).toBeVisible();
  expect(page.getByRole('dialog').element().textContent).not.toMatch(/\d{4}/);
});
