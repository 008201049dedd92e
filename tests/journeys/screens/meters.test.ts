/*
 * Replaces a water meter within an order: its note is looked at, the old device is removed with a
 * final reading and a new one is installed. The removal has to succeed before the installation is
 * opened.
 */
import { LENA } from '~host/demo/people';
import { LONG, lookAtScreens } from '~tests/everyScreen';
import { logIn, untilReady } from '~tests/journey';

lookAtScreens('meters', async (page, { records }, look) => {
  const meter = records.get('Asset', 'HO-METER');
  // The nested values are spread as well, so only the hints are replaced and each register keeps
  // its other fields.
  records.put('Asset', {
    ...meter,
    Location: LONG,
    ManufacturerDetails: { Name: LONG },
    Metering: { ...meter?.Metering, Hints: [{ HintId: 'HINT', Type: 'ACCESS', Text: LONG }] },
    Registers: meter?.Registers?.map(register => ({ ...register, Code: LONG, RegisterType: LONG })),
  });
  const texts = records.get('AssetTexts', 'WM-40013~EN');
  records.put('AssetTexts', { ...texts, Title: LONG });

  await logIn(page, LENA);
  await untilReady(page);
  await page.getByRole('textbox').first().fill('water meter');
  // A locator searches only when it is used, so it can be made before the field exists.
  const reading = page.getByRole('textbox', { name: /^001/ }).filter({ visible: true });
  await look([
    [['Replace the water meter', 'start work', 'In work'], 'Status changed'],
    [['Notes'], LONG],
    [['See more'], 'Delete'],
    [['Edit'], 'Cancel'],
    [['Cancel', 'back', 'Device Removal'], 'Counters'],
    [['Remove device'], '001 is required'],
  ]);
  // The step before has shown that the removal is refused without this reading. The value must
  // also be confirmed before the device can be removed.
  await reading.fill('9999.5');
  await look([
    [['Confirm value', 'Remove device'], 'Device removed successfully'],
    [['Device Installation'], 'WM-40012'],
    [['WM-40012'], 'Additional devices'],
    [['Add'], LONG],
    [['WM-40013', 'back'], 'Remove'],
  ]);
});
