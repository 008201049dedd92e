/*
 * Drives the picture section of the gallery: choosing a part by code, signing, taking pictures and
 * drawing on them. Tests begin with openPictures, and those that need a photo go on with take or
 * openEditor. A changed picture is recognised by the source of the image in its tile, a signature
 * by the pixels of its canvas. What a test changes in the browser, such as the viewport or the
 * colour scheme, is put back when it finishes, because later tests run in the same page.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import * as models from '~/app/models';
import { registerDialogs } from '~/core/dialogs';
import { createStore } from '~/core/store';
import { draw } from '~tests/draw';
import { readBrightness } from '~tests/readBrightness';
import { show } from '~tests/show';

/**
 * The store must exist before the gallery is imported, and the hash is set before rendering so
 * that the gallery can read which section to show. The text waited for belongs to that section, so
 * the tests can use its buttons afterwards.
 */
async function openPictures() {
  createStore(models);
  location.hash = 'Pictures';
  const { Gallery } = await import('./Gallery');
  show(<Gallery />);
  await expect.element(page.getByText('Clear Signature')).toBeVisible();
}

/**
 * Without exact, a short name could also match longer ones that contain it.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
/**
 * Reads the source at this moment, without waiting, and gives undefined if the tile holds no
 * image. Where a change takes time, the caller has to poll.
 */
const sourceOf = (name: string) => button(name).element().querySelector('img')?.src;

test('a part is chosen by its code', async () => {
  await openPictures();
  await button('QR').click();
  await expect.element(page.getByRole('combobox', { name: 'Part Valve' })).toBeVisible();
});

test('a signature survives a turn of the device, and can be cleared', async () => {
  await openPictures();
  const canvas = page.getByRole('img', { name: 'Signature' }).element() as HTMLCanvasElement;
  // Strokes are given as fractions of the canvas, so it needs a width before anything can be
  // drawn.
  await expect.poll(() => canvas.clientWidth).toBeGreaterThan(0);
  // Looks for ink in an upright strip between two fractions of the width. On a canvas 300 pixels
  // wide, 0.6 to 0.9 reads 90 pixels from x = 180. Untouched pixels are transparent, with all four
  // bytes zero, so one byte other than zero means ink.
  const hasInk = (from: number, to: number) =>
    canvas
      .getContext('2d')
      ?.getImageData(canvas.width * from, 0, canvas.width * (to - from), canvas.height)
      .data.some(Boolean);
  draw(canvas, [0.1, 0.5], [0.4, 0.4]);
  const width = canvas.clientWidth;
  await page.viewport(844, 390);
  onTestFinished(() => page.viewport(390, 844));
  // The second stroke has to wait for the wider canvas, or it would be drawn at the old size.
  await expect.poll(() => canvas.clientWidth).toBeGreaterThan(width);
  draw(canvas, [0.6, 0.5], [0.9, 0.4]);
  // The two strips don't overlap, so each stroke is shown to exist by itself.
  expect([hasInk(0.1, 0.4), hasInk(0.6, 0.9)]).toEqual([true, true]);
  await page.getByText('Clear Signature').click();
  expect(hasInk(0, 1)).toBe(false);
});

test('where the browser darkens the page, the ground of signatures stays light', async () => {
  const darken = async (enabled: boolean) => {
    const features = [{ name: 'prefers-color-scheme', value: enabled ? 'dark' : '' }];
    await cdp().send('Emulation.setEmulatedMedia', { features });
    await cdp().send('Emulation.setAutoDarkModeOverride', { enabled });
  };
  // Dark mode is on before the section is rendered. The way back is registered right after it, so
  // it also runs if the test fails.
  await darken(true);
  onTestFinished(() => darken(false));
  await openPictures();
  const pad = (name: string) => page.getByRole('img', { name, exact: true }).element();
  // This shows that the page really is dark. Otherwise the checks for light pads would prove
  // nothing.
  expect(await readBrightness(document.body)).toBeLessThan(50);
  expect(await readBrightness(pad('Signature'))).toBeGreaterThan(200);
  await button('Customer Add your signature').click();
  expect(await readBrightness(pad('Sign here'))).toBeGreaterThan(200);
});

async function take() {
  await page.getByText('Upload', { exact: true }).first().click();
  await page.getByText('Camera', { exact: true }).click();
  // The button is disabled until a picture can be taken, so a click before that would be lost.
  await expect.element(button('Take picture')).toBeEnabled();
  await button('Take picture').click();
}

test('a new picture leaves those before it alone, and drawing on one changes only that', async () => {
  await openPictures();
  await take();
  // The first picture is opened and closed again before the second is taken, so the test also
  // covers a picture that has been viewed.
  await button('Pictures 1').click();
  await button('View').click();
  await button('Cancel').click();
  await take();
  // Both tiles must be there before their sources are read, as sourceOf doesn't wait.
  await expect.element(button('Pictures 2')).toBeVisible();
  const [first, second] = [sourceOf('Pictures 1'), sourceOf('Pictures 2')];

  await button('Pictures 1').click();
  await button('Edit').click();
  await expect.element(button('Undo')).toBeEnabled();
  draw(document.querySelector('[role=dialog] canvas') as Element, [0.1, 0.1], [0.9, 0.9]);
  // Escape with unsaved strokes asks first. The editor and the question both have a Cancel button,
  // and the last one belongs to the question, so the editor stays open for Save.
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByText('You have unsaved changes')).toBeVisible();
  await button('Cancel').last().click();
  await button('Save').click();
  await expect.poll(() => sourceOf('Pictures 1')).not.toBe(first);
  expect(sourceOf('Pictures 2')).toBe(second);
});

async function openEditor() {
  await take();
  await button('Pictures 1').click();
  await button('Edit').click();
  await expect.element(button('Undo')).toBeEnabled();
}
/**
 * Serves both as the name of the button that opens the pad and as the tile whose image is
 * compared.
 */
const PAD = 'Customer Add your signature';

// Each row gives the tile to compare, the button that saves, and the way to open the canvas, so
// photos and signatures go through the same steps.
test.each([
  ['a photo', 'Pictures 1', 'Save', openEditor],
  ['a signature', PAD, 'Done', () => button(PAD).click()],
])('%s that the browser can’t write stays open with its strokes', async (_, tile, save, open) => {
  await openPictures();
  await open();
  const showToast = vi.fn();
  registerDialogs({ showToast });
  const before = sourceOf(tile);
  draw(document.querySelector('[role=dialog] canvas') as Element, [0.1, 0.1], [0.9, 0.9]);
  // Browsers return "data:," for a canvas they can't encode. The mock answers a single call, so
  // the second click on the same button saves for real.
  vi.spyOn(HTMLCanvasElement.prototype, 'toDataURL').mockReturnValueOnce('data:,');
  await button(save).click();
  expect(showToast).toHaveBeenCalledExactlyOnceWith('error', 'screens:Error.description');
  expect(sourceOf(tile)).toBe(before);

  await button(save).click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  // At least one character has to follow the comma, so an empty picture doesn't pass.
  expect(sourceOf(tile)).toMatch(/^data:image\/jpe?g;base64,./);
  expect(sourceOf(tile)).not.toBe(before);
});
