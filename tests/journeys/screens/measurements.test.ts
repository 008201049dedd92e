/*
 * Walks through the measuring points and documents of a pump, reached through a repair order. A
 * point and some documents get LONG as their description before the sign-in.
 */
import { LENA } from '~host/demo/people';
import { LONG, lookAtScreens } from '~tests/everyScreen';
import { logIn, untilReady } from '~tests/journey';

lookAtScreens('measuring points and documents', async (page, { records }, look) => {
  const hours = records.get('MeasuringDefinition', 'TH-PUMP-3-HOURS');
  records.put('MeasuringDefinition', { ...hours, Description: LONG });
  // Each document whose description starts with 'Spare parts' is renamed. The walk opens it as
  // LONG with '.pdf' added and expects the message that the file is not found.
  for (const document of records.list('AssetAttachment'))
    if (document.Description?.startsWith('Spare parts'))
      records.put('AssetAttachment', { ...document, Description: LONG });

  await logIn(page, LENA);
  await untilReady(page);
  await page.getByRole('textbox').first().fill('boiler room');
  await look([
    [['Pump leaks in the boiler room', 'start work', 'In work'], 'Status changed'],
    [['TH-PUMP-3'], 'Measurement points'],
    [['Measurement points'], 'Pressure'],
    [['Show last values'], '31250'],
    [['Close', 'Noise Quiet'], 'Loud'],
    [['Escape', 'Cancel', 'Documents'], 'Manual of the pump.pdf'],
    [[`${LONG}.pdf`], 'File not found'],
    [['Manual of the pump.pdf'], '+'],
  ]);
});
