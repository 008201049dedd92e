/*
 * Tests the picture editor in a browser against stored attachments. startEditor stores painted
 * pictures, reads them back for comparison and shows the list route together with the editor; the
 * tests then open pictures by name. One test lets the first save fail and repeats it, the other
 * switches between two pictures.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Api } from '~/core/api';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute } from '~/schema';
import { draw } from '~tests/draw';
import { startWithOrder } from '~tests/order';
import { getRoute, showScreens } from '~tests/showScreens';
import { ImageEditorScreen } from './ImageEditorScreen';

const { IMAGE_EDITOR, IMAGE_LIST } = ERoute;

/**
 * Transparent pixels turn black in a JPEG, so the whole picture is plain black and its data stays
 * short.
 */
function paint() {
  const canvas = document.createElement('canvas');
  canvas.getContext('2d')?.fillRect(0, 0, 200, 100);
  return canvas.toDataURL('image/jpeg');
}

async function startEditor(...names: string[]) {
  const app = await startWithOrder();
  onTestFinished(app.stop);
  const owner = { ObjectId: 'pump', ObjectType: 'WorkOrder' };
  const type = { Extension: 'jpeg', MetaInformation: { MimeType: 'image/jpeg', Size: '0' } };
  const pictures = names.map(Description => ({ ...owner, ...type, Description, Data: paint() }));
  await app.store.dispatch.attachments.addAttachments(pictures);
  const readPictures = async () => [...((await Api.get('Attachment'))?.entries() ?? [])];
  const stored = await readPictures();
  await showScreens(app.store, IMAGE_LIST, { [IMAGE_EDITOR]: ImageEditorScreen });
  function open(name: string) {
    const [pictureKey = ''] = stored.find(([, { Description }]) => Description === name) ?? [];
    navigationRef.navigate(IMAGE_EDITOR, { pictureKey, move: IMAGE_LIST });
  }
  return { app, stored, readPictures, open };
}

test('a photo stays stored until the browser has written the one with the strokes', async () => {
  const { app, stored, readPictures, open } = await startEditor('Pump');
  open('Pump');
  const save = page.getByRole('button', { name: 'Save' });
  await expect.element(save).toBeEnabled();
  draw(page.getByRole('img', { name: 'Pump' }).element(), [0.1, 0.1], [0.9, 0.9]);
  // Only the next call returns 'data:,', the result browsers give for a canvas without pixels. The
  // second save gets real data again.
  vi.spyOn(HTMLCanvasElement.prototype, 'toDataURL').mockReturnValueOnce('data:,');
  await save.click();
  await expect.poll(() => app.reports.map(({ kind }) => kind)).toEqual(['info', 'error']);
  expect(await readPictures()).toEqual(stored);

  await save.click();
  await expect.poll(getRoute).toBe(IMAGE_LIST);
  // The edit must replace the record: one picture went in, so none may be left in others.
  const [[, edited] = [], ...others] = await readPictures();
  expect(others).toEqual([]);
  // Strokes add detail to the plain picture, so the JPEG data must have grown.
  expect(edited?.Data?.length).toBeGreaterThan(stored[0]?.[1].Data?.length ?? 0);
});

test('the next picture is opened with its own name', async () => {
  const { open } = await startEditor('Pump', 'Valve');
  // Valve is opened while Pump is still in the editor, so a name kept from the first picture would
  // show up here.
  for (const name of ['Pump', 'Valve']) {
    open(name);
    await expect.element(page.getByRole('textbox')).toHaveValue(name);
  }
});
