/*
 * Walks through the app as a technician and searches each screen for layout faults, with texts far
 * too long for a line put into the data. The list of screens is one continuous walk: each entry
 * starts where the one before ended, so many begin by closing something, and a new entry must
 * leave the app where the next expects it. Logging in comes before the walk, and the screen for
 * missing settings after it.
 */
import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { testIds } from '~/components/testIds';
import { orderId, partId } from '~host/demo/orders';
import { LENA, NILS } from '~host/demo/people';
import { logIn, prepareJourneys, untilReady } from '~tests/journey';
import { findFaults } from '~tests/screenFaults';

const start = prepareJourneys();

/** A word that doesn't fit into any line. */
const LONG = 'Circulationpump'.repeat(8);

/** The screens in the order in which a technician sees them: the buttons to press, and a text that appears then. */
const screens: [presses: string[], shows: string][] = [
  [[], 'Ventilation unit 3 stands still'],
  [['Add'], 'Create Work Order'],
  [['Close', 'See more'], 'Reassign'],
  [['Reject'], 'Work Order will be removed from the client'],
  [['Cancel', 'See more', 'Reassign'], 'Technician'],
  [['Cancel', 'Filter'], 'Preferred Start'],
  [['Cancel', 'Pool'], 'Dripping tap in the staff kitchen'],
  [['Calendar'], 'This screen is still being built.'],
  [['My Work Orders', 'Ventilation unit 3 stands still'], 'Order Information'],
  [['Description'], LONG],
  [['Cancel', 'Find the fault'], 'Call Circulationpump'],
  [['Cancel', 'Continue'], 'On the way'],
  [['In work'], 'Status changed'],
  [['1 Tool'], 'Leak finder'],
  [['Leak finder'], LONG],
  [['Attachments'], 'Finding leaks in pumps'],
  [['Finding leaks in pumps'], 'Replacing the shaft seal'],
  [['back', 'back', 'back', 'back', 'Time Capturing'], 'Lena Hofer'],
  [['Lena Hofer'], 'Details'],
  [['Cancel', 'Add'], 'Activity Types'],
  [['Employee'], 'Lena Hofer'],
  [['Save', 'Tool', 'Tool'], 'Unplanned tools'],
  [['Save', 'Cancel', 'Continue', 'back', 'finish'], 'Partly finished'],
  [['Escape', 'pause'], 'Capture Time'],
  [['Save', 'Menu'], 'Lena Hofer'],
  [['My Times'], 'Release day'],
  [['Add', 'Type', 'Others'], 'Activity Types'],
  [['Cancel', 'Menu', 'My Work Orders', 'Menu'], 'Lena Hofer'],
];

async function press(page: Page, name: string) {
  if (name === 'Escape') return page.keyboard.press('Escape');
  // Some buttons show only an icon and have just a label, so a name may be either a label or a
  // text.
  const named = page.getByLabel(name, { exact: true }).or(page.getByText(name, { exact: true }));
  // What lies behind an open dialog is marked inert and is passed over. Of the rest, the last
  // match is the one on top when screens are stacked.
  await named.and(page.locator(':not([inert] *)')).filter({ visible: true }).last().click();
}

test.concurrent.for(['phone', 'tablet'] as const)(
  'every screen can be read and used on a %s',
  { timeout: 240_000 },
  async (size, { expect }) => {
    const { page, cloud } = await start(size, { isMobile: true });
    // The long texts are put in before anyone logs in, so the first fetch already brings them to
    // the device.
    const order = cloud.records.get('WorkOrder', orderId(4689));
    cloud.records.put('WorkOrder', { ...order, Description: LONG, ExtensionFieldOne: [LONG] });
    const task = cloud.records.get('WorkOrderTask', 'TASK-4689-1');
    cloud.records.put('WorkOrderTask', { ...task, Description: `Call ${LONG} first` });
    const assignment = cloud.records.get('WorkOrderSchedulingAssignment', partId(4689));
    // Gives the order a planned tool, which the later entries "1 Tool" and "Leak finder" need.
    cloud.records.put('WorkOrderSchedulingAssignment', { ...assignment, ToolIds: ['LEAK-FINDER'] });
    const tool = cloud.records.get('Tool', 'LEAK-FINDER');
    cloud.records.put('Tool', { ...tool, Tags: ['Water', LONG] });

    const check = async (shows: string) => {
      await page.getByText(shows).filter({ visible: true }).first().waitFor();
      // Faults may show for a moment while a screen slides in, so they get ten seconds to go away.
      // The message names the screen, as the list of faults alone wouldn't tell which one failed.
      await expect.poll(() => findFaults(page), { message: shows, timeout: 10_000 }).toEqual([]);
    };
    await check('Proceed');
    // Nils only gets as far as the step after the name, so that it can be checked too. Cancel then
    // leads back, and Lena logs in for the walk.
    await page.getByTestId(testIds.login.fields.username).fill(NILS);
    await press(page, 'Proceed');
    await check('Cancel');
    await press(page, 'Cancel');
    await logIn(page, LENA);
    await untilReady(page);
    for (const [presses, shows] of screens) {
      for (const name of presses) await press(page, name);
      await check(shows);
    }

    // Done last, because without these settings the app shows only that they are missing once it
    // has synchronised.
    for (const { MobileSettingsId = '' } of cloud.records.list('MobileSettings'))
      cloud.records.remove('MobileSettings', MobileSettingsId);
    await press(page, 'Close');
    await press(page, 'Synchronize');
    await check('Mobile Settings Missing');
  },
);
