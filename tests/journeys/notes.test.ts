/*
 * Records comments, tasks and pictures on orders and checks what becomes of them. The first test
 * does all of it without a connection, restarts the app, finishes the order and only then lets it
 * sync, so the cloud's records show whether additions, changes and deletions were kept. The second
 * one reads notes that can't be changed and opens links. The small functions inside the first test
 * stand for moves that differ between phone and tablet or come up repeatedly.
 */
import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { testIds } from '~/components/testIds';
import { orderId } from '~host/demo/jobs';
import { LENA } from '~host/demo/people';
import { Urgency } from '~host/demo/words';
import {
  logIn,
  prepareJourneys,
  pressButton,
  restart,
  see,
  sendReport,
  untilFetched,
  untilReady,
} from '~tests/journey';

const start = prepareJourneys();

const pressText = (page: Page, name: string) =>
  page.getByText(name, { exact: true }).filter({ visible: true }).last().click();

/**
 * The search comes first, so that the order is in the list whatever its length. The click takes
 * the first match on the whole page.
 */
async function open(page: Page, order: string) {
  await page.getByTestId(testIds.orders.screen).getByRole('textbox').fill(order);
  await page.getByText(order).first().click();
}

/**
 * Needs an open order, and returns once "finish" shows that it is in work.
 */
async function startWork(page: Page) {
  await pressButton(page, 'start work');
  await page.getByRole('menuitem', { name: 'In work', exact: true }).click();
  await page.getByRole('button', { name: 'finish' }).waitFor();
}

/** A picture of coloured noise, which can't be made smaller without a loss. */
const noise = (page: Page, size: number) =>
  page.evaluate(size => {
    // This runs in the browser and can't see the variables of the test, so the size is handed over
    // as an argument.
    const canvas = Object.assign(document.createElement('canvas'), { width: size, height: size });
    const context = canvas.getContext('2d');
    const image = context?.createImageData(size, size);
    image?.data.forEach((_, index) => {
      // Each pixel takes four bytes, and the fourth is its opacity: at index 3, 7 or 11 the value
      // is 255, the others are random. Pixels that can be seen through would lose some of their
      // colour in the canvas. The array rounds and clamps, so 255.7 becomes 255.
      image.data[index] = index % 4 === 3 ? 255 : Math.random() * 256;
    });
    if (image) context?.putImageData(image, 0, 0);
    // A data URL has its base64 content behind the comma, and only that part is returned.
    return canvas.toDataURL('image/png').split(',')[1] ?? '';
  }, size);

test.concurrent.for(['phone', 'tablet'] as const)(
  'on a %s without a connection, comments, tasks and pictures are recorded and kept',
  { timeout: 300_000 },
  async (size, { expect }) => {
    const { page, cloud } = await start(size);
    await logIn(page, LENA);
    await untilReady(page);
    // Orders have to be on the device before the connection is cut.
    await untilFetched(page);
    await page.context().setOffline(true);
    const order = 'Accept the repaired gate valve';
    await open(page, order);
    await startWork(page);

    const finish = async () => {
      await pressButton(page, 'finish');
      await page.getByRole('menuitem', { name: 'Finished', exact: true }).click();
    };
    // Finishing is tried too early on purpose. Both reasons have to be named, and the order has to
    // stay in work, since all that follows is added to it.
    await finish();
    await see(page, 'You need at least one comment');
    await see(page, 'You need at least one image');

    /** Chooses from the order's menu. On a tablet, the order lies to the left of its lists. */
    const add = async (name: string) => {
      await page.getByRole('button', { name: 'Add', exact: true }).filter({ visible: true }).first().click();
      await page.getByRole('button', { name, exact: true }).click();
    };
    // Serves comments and tasks alike, as the field has the same name in both forms.
    const write = async (text: string) => {
      await page.getByRole('textbox', { name: 'Comment' }).fill(text);
      await pressButton(page, 'Save');
    };
    /** On a phone the list lies above the order. */
    const leaveList = async () => {
      if (size === 'phone') await pressButton(page, 'back');
    };
    /** Tries to leave a form with unsaved input by this button. */
    const stay = async (button: string) => {
      // Cancelling the question keeps the form open, so the next step can go on in it.
      await pressButton(page, button);
      await see(page, 'You have unsaved changes');
      await pressButton(page, 'Cancel');
    };
    await add('Add comment');
    // A blank doesn't count as a comment, but it does count as unsaved input, as the next attempt
    // to leave shows.
    await write(' ');
    await see(page, 'Comment is required');
    await stay('Cancel');
    await write('It closes.');
    // The saved comment is opened and changed before the cloud knows it. Waiting for the new text
    // makes sure that it is stored before the next one is added.
    await page.getByRole('link', { name: 'It closes.' }).click();
    await write('It closes tightly.');
    await page.getByRole('link', { name: 'It closes tightly.' }).waitFor();
    // This comment is made and deleted without a connection, so the cloud must not show it in the
    // end.
    await pressButton(page, 'Add');
    await write('Wrong valve');
    await page.getByRole('link', { name: 'Wrong valve' }).click();
    await pressButton(page, 'Delete');
    await page.getByRole('link', { name: 'Wrong valve' }).waitFor({ state: 'detached' });
    await leaveList();
    await add('Add Follow-Up-Task');
    await write('Paint the wheel.');
    await page.getByRole('link', { name: 'Paint the wheel.' }).waitFor();
    await leaveList();

    await pressText(page, 'Images');
    const pictures = page.getByRole('button').filter({ has: page.locator('img') });
    // Waiting for the count keeps the second picture from being started before the first is in the
    // list.
    for (const count of [1, 2]) {
      await pressButton(page, 'Add');
      await pressText(page, 'Camera');
      await pressButton(page, 'Take picture');
      await expect.poll(() => pictures.count()).toBe(count);
    }
    await pressButton(page, 'Add');
    // The waiting begins before the press, or the event could be over before anyone listens. It is
    // awaited only once the files are ready.
    const choosing = page.waitForEvent('filechooser');
    await pressText(page, 'Select from gallery');
    const small = Buffer.from(await noise(page, 60), 'base64');
    await (await choosing).setFiles([
      { name: 'wheel.png', mimeType: 'image/png', buffer: small },
      { name: 'seat.png', mimeType: 'image/png', buffer: small },
      { name: 'list.txt', mimeType: 'text/plain', buffer: Buffer.from('Nuts and bolts') },
    ]);
    // Two from the camera and two from the gallery make four. The text file is added without an
    // image in its button, so it isn't counted.
    await expect.poll(() => pictures.count()).toBe(4);

    await pressButton(page, 'wheel');
    await page.getByRole('textbox', { name: 'Description' }).fill('Hand wheel');
    const canvas = await page.locator('canvas').filter({ visible: true }).boundingBox();
    // The mouse moves in coordinates of the page, so the corner of the canvas is added. The stroke
    // runs from 20 to 40 in four steps of five pixels, which gives the canvas several points to
    // draw.
    const [x = 0, y = 0] = [canvas?.x, canvas?.y];
    await page.mouse.move(x + 20, y + 20);
    await page.mouse.down();
    await page.mouse.move(x + 40, y + 40, { steps: 4 });
    await page.mouse.up();
    await stay('Cancel');
    // On a tablet the other pictures lie beside the form, so pressing one is a further way to
    // leave it.
    if (size === 'tablet') await stay('seat');
    await pressButton(page, 'Save');
    await pressButton(page, 'seat');
    // The first press only asks, the second one deletes. Of four pictures, three remain.
    await pressButton(page, 'Delete');
    await see(page, 'Deleting this image is permanent');
    await pressButton(page, 'Delete');
    await expect.poll(() => pictures.count()).toBe(3);
    await leaveList();

    await add('Edit Work Order');
    await page.getByRole('textbox', { name: 'Description' }).fill('Opened and closed twice.');
    await pressButton(page, 'Save');
    await see(page, 'Opened and closed twice.');

    await restart(page);
    await open(page, order);
    await pressButton(page, 'Continue');
    // The restart happens without a connection, so these numbers come from the device: four
    // pictures less one, and two comments less the deleted one.
    await see(page, '3 Images');
    await see(page, '1 Comment');
    // With a comment and pictures, the same attempt as at the start now succeeds.
    await finish();
    await pressButton(page, 'Save');
    await pressButton(page, 'Continue');
    await sendReport(page);

    await page.context().setOffline(false);
    await page.getByTestId(testIds.header.syncButton).click();
    // Keeps the records of this order that aren't marked as deleted. A record without
    // ChangeControl counts as present.
    const ofOrder = <Stored extends { ObjectId?: string; ChangeControl?: { Deleted?: string } }>(
      records: Stored[],
    ) =>
      records.filter(
        ({ ObjectId, ChangeControl }) => ObjectId === orderId(6051) && ChangeControl?.Deleted !== 'X',
      );
    const { records } = cloud;
    // The comparison is exact: a changed comment that arrived as a second one would fail, and so
    // would the deleted one.
    await expect
      .poll(() => ofOrder(records.list('Comment')).map(({ Text }) => Text))
      .toEqual(['It closes tightly.']);
    await expect
      .poll(() => ofOrder(records.list('FollowUpTask')).map(({ Text }) => Text))
      .toEqual(['Paint the wheel.']);
    // A function, so that each poll reads the records anew.
    const photos = () => ofOrder(records.list('Attachment')).filter(it => it.DocumentType === 'IMAGE');
    await expect.poll(() => photos().length).toBe(3);
    // Each new photo has a name of its own, also if another one was taken in the same minute.
    const names = photos().map(({ Description }) => Description);
    const isId = expect.stringMatching(/^[\da-f-]{36}$/);
    // One name of this form is enough for arrayContaining. That both camera pictures have
    // different ones follows from the next line, with three names for three photos.
    expect(names).toEqual(expect.arrayContaining([isId, 'Hand wheel']));
    expect(new Set(names).size).toBe(3);
    const drawn = photos().find(({ Description }) => Description === 'Hand wheel');
    // The drawn picture keeps its size: a PNG file has its width and height at these places.
    const file = Buffer.from(drawn?.Data?.split(',')[1] ?? '', 'base64');
    // A PNG file begins with eight bytes of signature, then four for the length and four for the
    // type of the first block, so the width starts at 16 and the height at 20.
    expect([file.readUInt32BE(16), file.readUInt32BE(20)]).toEqual([60, 60]);
    // The priority wasn't touched, so sending the description must leave it alone.
    await expect
      .poll(() => records.get('WorkOrder', orderId(6051)))
      .toMatchObject({
        Description: 'Opened and closed twice.',
        PriorityId: Urgency.LOW,
      });
  },
);

test.concurrent("on a split order, a colleague's notes can be read, and links open", async ({ expect }) => {
  const { page } = await start('phone');
  await logIn(page, LENA);
  await untilReady(page);
  await open(page, 'Hand over the new riser pipe');
  await see(page, 'jansen@waterworks.example');
  // Before the work begins, nothing can be added.
  await pressText(page, 'Comments');
  await page.getByRole('link', { name: 'The bracket behind the gauge' }).click();
  await expect.poll(() => page.getByRole('button', { name: 'Save' }).isDisabled()).toBe(true);
  await pressButton(page, 'Cancel');
  await pressButton(page, 'back');

  // Work on the order makes adding possible, but this note stays closed to changes because a
  // colleague wrote it.
  await startWork(page);
  await pressText(page, 'Comments');
  await page.getByRole('link', { name: 'The new valve turns easily.' }).click();
  await expect.poll(() => page.getByRole('button', { name: 'Save' }).isDisabled()).toBe(true);
  await pressButton(page, 'Cancel');
  await pressButton(page, 'back');

  await pressText(page, 'Links');
  // Answers the address within the test, so no network is needed. The route belongs to the
  // context, as one set on the page wouldn't cover the popup.
  await page.context().route('https://plans.example/**', route => route.fulfill({ body: 'Plan' }));
  const popup = page.waitForEvent('popup');
  await page.getByText('plans.example/ww-hall').click();
  expect((await popup).url()).toContain('https://plans.example/ww-hall');
  // A text that is no address has to end in a message instead of a new window.
  await page.getByText('no link').click();
  await see(page, "Could not open url 'no link'");
});
