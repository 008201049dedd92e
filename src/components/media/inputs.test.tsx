/*
 * Tests the picture inputs and the signature field in a real browser, since they depend on file
 * inputs, decoding, canvases, layout and touch. The picture tests hand files to the input and
 * follow them through the menu and the loading cover to `onChange`. The signature tests draw
 * strokes and look at what is reported, also when a press on "Save" follows at once. Mocks of
 * browser functions are restored when their test ends, as the tests share one page.
 */
import { NavigationContainer } from '@react-navigation/native';
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { expect, onTestFinished, test, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { Button } from '~/components';
import { registerDialogs } from '~/core/dialogs';
import { cameraScreens } from '~/features/camera/routes';
import { Upload } from '~/kit';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import { startSession } from '~/platform';
import { ERoute } from '~/schema';
import { draw } from '~tests/draw';
import { giveFiles } from '~tests/giveFiles';
import { show } from '~tests/show';
import { toWindow } from '~tests/toWindow';
import { ImagePicker } from './ImagePicker';
import type { ImageRaw } from './imageRaw';
import { Signature, type SignatureValue } from './Signature';

const Stack = createStackNavigator();

/**
 * Renders the content as a screen of a navigator that also knows the floating popover, so that an
 * input can navigate to it.
 */
const showOnScreen = (content: ReactNode) =>
  show(
    <NavigationContainer documentTitle={{ enabled: false }}>
      <Stack.Navigator>
        <Stack.Screen name="Form">{() => content}</Stack.Screen>
        <Stack.Screen
          name={ERoute.ATTACHMENT_SELECTION_POPOVER}
          component={cameraScreens.POPOVER}
          options={{ isFloating: true }}
        />
      </Stack.Navigator>
    </NavigationContainer>,
  );

/** Noise can't be compressed, so the file is larger than its pixels. */
async function createPng(name: string, size: number) {
  const canvas = new OffscreenCanvas(size, size);
  const pixels = new Uint8ClampedArray(4 * size * size);
  // `getRandomValues` refuses more than 65,536 bytes at once. The 700 pixel picture has 1,960,000
  // bytes and takes 30 calls; `subarray` shares the memory, so each call fills its part of
  // `pixels` in place.
  for (let start = 0; start < pixels.length; start += 65_536)
    crypto.getRandomValues(pixels.subarray(start, start + 65_536));
  canvas.getContext('2d')?.putImageData(new ImageData(pixels, size), 0, 0);
  return new File([await canvas.convertToBlob()], name, { type: 'image/png' });
}

/**
 * Keeps the value as a form does, so that the next change starts from the pictures already added.
 */
function Damage({ onChange }: { onChange: (pictures: ImageRaw[]) => void }) {
  const [value, setValue] = useState<ImageRaw[]>([]);
  const change = (pictures: ImageRaw[]) => {
    setValue(pictures);
    onChange(pictures);
  };
  return <ImagePicker label="Damage" maxImageCount={3} value={value} onChange={change} />;
}

interface Kept {
  onChange: (pictures: unknown[]) => void;
}

test('an input for pictures takes as many as fit, refuses large ones and removes one alone', async () => {
  const small = await createPng('image.png', 20);
  // One of the five is refused for its size and four remain for three places. The large one comes
  // first to show that it takes up no place.
  giveFiles(await createPng('large.png', 700), small, small, small, small);
  const onChange = vi.fn();
  const names = () => onChange.mock.lastCall?.[0].map(({ name }: ImageRaw) => name);
  showOnScreen(<Damage onChange={onChange} />);
  await page.getByRole('button', { name: 'Damage' }).click();
  await page.getByText('Select from gallery').click();
  await expect.element(page.getByText('One or more image(s) are too large!')).toBeVisible();
  await page.getByText('Close', { exact: true }).click();
  const all = ['Document_image.png', 'Document_image (2).png', 'Document_image (3).png'];
  expect(names()).toEqual(all);
  // With three of three pictures there is nothing left to add, so the opener is gone.
  await expect.element(page.getByRole('button', { name: 'Damage', exact: true })).not.toBeInTheDocument();
  await page.getByRole('button', { name: 'Delete 2' }).click();
  // The third picture keeps its number after the second is gone; names are not given anew.
  expect(names()).toEqual([all[0], all[2]]);
});

test.each([
  ['Damage', 'Select from gallery', ({ onChange }: Kept) => <Damage onChange={onChange} />],
  ['Upload', 'Choose From Library', ({ onChange }: Kept) => <Upload onChange={onChange} />],
])('while chosen photos are being read, nothing else can be pressed: %s', async (opener, source, Input) => {
  const file = await createPng('image.png', 20);
  giveFiles(file);
  // A phone needs seconds for a large photo.
  const readPicture = createImageBitmap;
  let read = () => {};
  // Holds the decoding until the test calls `read`. The real function was taken before the spy, or
  // the mock would call itself.
  const reading = vi.spyOn(window, 'createImageBitmap').mockImplementation(async () => {
    await new Promise<void>(resolve => {
      read = resolve;
    });
    return readPicture(file);
  });
  onTestFinished(() => reading.mockRestore());
  const onChange = vi.fn();
  const save = vi.fn();
  showOnScreen(
    <View>
      <Input onChange={onChange} />
      <Button label="Save" onPress={save} />
    </View>,
  );
  await page.getByRole('button', { name: opener }).click();
  await page.getByText(source).click();
  const cover = page.getByRole('dialog', { name: 'Loading' });
  await expect.element(cover).toBeInTheDocument();
  const { x, y } = page.getByText('Save').element().getBoundingClientRect();
  // Presses whatever lies on top at a point within "Save" and at one near the corner, as a finger
  // would. A click on the button element itself would bypass the cover.
  for (const point of [[x + 1, y + 1] as const, [5, 5] as const])
    (document.elementFromPoint(...point) as HTMLElement).click();
  await userEvent.keyboard('{Escape}');
  expect(save).not.toHaveBeenCalled();
  expect(onChange).not.toHaveBeenCalled();

  read();
  await expect.element(cover).not.toBeInTheDocument();
  // The nesting reads from the outside in: one call, its one argument, and in that list one
  // picture.
  expect(onChange.mock.calls).toEqual([[[expect.objectContaining({ base64: expect.any(String) })]]]);
  await page.getByText('Save').click();
  expect(save).toHaveBeenCalledOnce();
});

test('photos that are chosen after the session has ended cover nothing', async () => {
  // Keeps the file dialog from opening. The mock records the input on which `click` was called,
  // and the test answers for the user later.
  const open = vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(() => undefined);
  onTestFinished(() => open.mockRestore());
  showOnScreen(<Upload onChange={() => undefined} />);
  await page.getByRole('button', { name: 'Upload' }).click();
  await page.getByText('Choose From Library').click();
  await expect.poll(() => open.mock.contexts.length).toBe(1);
  startSession();
  const input = open.mock.contexts[0] as HTMLInputElement;
  // The files of an input can only be set from a `FileList`, which a `DataTransfer` provides.
  // Setting them by script fires no event, hence the `change` sent by hand.
  const chosen = new DataTransfer();
  chosen.items.add(await createPng('image.png', 20));
  input.files = chosen.files;
  input.dispatchEvent(new Event('change'));
  // The cover would appear at once.
  await new Promise(resolve => setTimeout(resolve, 200));
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
});

test('the area to sign in takes its whole room from its first frame on', async () => {
  const heights = new Set<number>();
  let frames = 0;
  // Starts before the field is shown, so that its first frame is measured too. The function then
  // books itself for each next frame.
  requestAnimationFrame(function look() {
    const area = document.querySelector('[role=group]');
    if (area) heights.add(area.clientHeight);
    if (area) frames++;
    requestAnimationFrame(look);
  });
  show(<Signature label="Customer" />);
  await expect.poll(() => frames).toBeGreaterThan(5);
  // A single entry means that the height never changed between frames.
  expect([...heights]).toEqual([expect.toSatisfy(height => height > 100)]);
});

test('a signature is reported after each stroke, and shown again when its form comes back', async () => {
  const onChange = vi.fn<(signature: ImageRaw[]) => void>();
  const reported = () => onChange.mock.lastCall?.[0];
  const names = () => onChange.mock.calls.flatMap(([signature]) => signature.map(({ name }) => name));
  // Another key makes React build a new field, as when a form is opened again. What it shows can
  // then only come from `value`.
  const render = (key: string, value: SignatureValue) => (
    <Signature key={key} label="Customer" value={value} onChange={onChange} />
  );
  const update = show(render('first', []));
  const canvas = () => page.getByRole('img', { name: 'Customer' }).element() as HTMLElement;
  await expect.poll(() => canvas().clientWidth).toBeGreaterThan(0);
  draw(canvas(), [0.1, 0.5], [0.4, 0.5]);
  draw(canvas(), [0.6, 0.5], [0.9, 0.5]);
  // "Save" can follow at once, so nothing may wait for the device.
  expect(reported()).toMatchObject([{ metadata: { mimetype: 'image/png', extension: 'png' } }]);
  const signature = reported() ?? [];

  const ground = () => canvas().parentElement?.querySelector('img')?.src;
  update(render('second', signature));
  await expect.poll(ground).toBe(signature[0]?.base64);
  // A stored signature arrives as a record instead of a list. Its `Data` is already a full data
  // address here and must come through unchanged.
  update(render('third', { Attachment: { Data: signature[0]?.base64 } }));
  await expect.poll(ground).toBe(signature[0]?.base64);

  await page.getByText('Clear Signature').click();
  expect(reported()).toEqual([]);
  await expect.poll(ground).toBeUndefined();
  draw(canvas(), [0.1, 0.5], [0.4, 0.5]);
  // Three strokes have made three reports, each under a name of its own. The clear reported an
  // empty list and adds none.
  expect(new Set(names()).size).toBe(3);
});

test('the area to sign in reaches to its lowest edge, and the button below it has room for a finger', async () => {
  show(<Signature label="Customer" />);
  const canvas = page.getByRole('img', { name: 'Customer' });
  await expect.element(canvas).toBeVisible();
  const { right, bottom } = canvas.element().getBoundingClientRect();
  const findPressed = (distance: number) =>
    document.elementFromPoint(right - 40, bottom + distance)?.closest('canvas, [role=button]');
  const clear = page.getByRole('button', { name: 'Clear Signature' });
  // One pixel above the lower edge still belongs to the canvas. At 6 and 46 pixels below it the
  // press reaches the button, whose touch target extends beyond its text.
  expect([-1, 6, 46].map(findPressed)).toEqual([canvas.element(), clear.element(), clear.element()]);
});

test('a stroke that a finger begins at the lowest edge is drawn, and not taken for a press on the button below', async () => {
  const onChange = vi.fn<(signature: ImageRaw[]) => void>();
  show(<Signature label="Customer" onChange={onChange} />);
  const canvas = page.getByRole('img', { name: 'Customer' });
  await expect.element(canvas).toBeVisible();
  const { right, bottom } = canvas.element().getBoundingClientRect();
  // Sends touches as input of the browser, which then finds the target itself. An event dispatched
  // on an element would have its target fixed in advance.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    cdp().send('Input.dispatchTouchEvent', { type, touchPoints });
  await touch('touchStart', toWindow(right - 40, bottom - 2));
  await touch('touchMove', toWindow(right - 80, bottom - 2));
  await touch('touchEnd');
  // A press on the button would have reported an empty list instead of one signature.
  await expect.poll(() => onChange.mock.calls).toEqual([[[expect.anything()]]]);
});

interface SignedFormProps {
  save: (signature?: string) => void;
  isRequired?: boolean;
}

function SignedForm({ save, isRequired = false }: SignedFormProps) {
  const [value, setValue] = useState<ImageRaw[]>([]);
  return (
    <View>
      <Signature label="Customer" value={value} onChange={setValue} />
      <Button label="Save" disabled={isRequired && !value.length} onPress={() => save(value[0]?.base64)} />
    </View>
  );
}

test('a form that is saved right after a stroke has the whole signature', async () => {
  const saved: unknown[] = [];
  show(<SignedForm save={signature => saved.push(signature)} />);
  const canvas = page.getByRole('img', { name: 'Customer' });
  await expect.element(canvas).toBeVisible();
  const button = page.getByRole('button', { name: 'Save' }).element() as HTMLElement;
  // Nothing is awaited between stroke and click, so the value must have reached the form within
  // the stroke's own events.
  for (const height of [0.3, 0.6]) {
    draw(canvas.element(), [0.1, height], [0.9, height]);
    button.click();
  }
  // Three distinct values are `undefined` and two different signatures. A save without a
  // signature, or with the earlier one, would make the set smaller.
  expect(new Set([undefined, ...saved]).size).toBe(3);
});

test('strokes that the browser can’t write are no signature, and come along once it can', async () => {
  const showToast = vi.fn();
  registerDialogs({ showToast });
  const writing = vi.spyOn(HTMLCanvasElement.prototype, 'toDataURL');
  onTestFinished(() => writing.mockRestore());
  const saved: unknown[] = [];
  show(<SignedForm isRequired save={signature => saved.push(signature)} />);
  const canvas = page.getByRole('img', { name: 'Customer' });
  await expect.element(canvas).toBeVisible();
  // The button is disabled while there is no signature, and a plain click would wait for it to be
  // enabled.
  const save = () => page.getByRole('button', { name: 'Save' }).click({ force: true });
  // This is what `toDataURL` answers for a canvas that it can't write.
  writing.mockReturnValue('data:,');
  draw(canvas.element(), [0.1, 0.3], [0.9, 0.3]);
  expect(showToast).toHaveBeenCalledExactlyOnceWith('error', 'screens:Error.description');
  await save();
  writing.mockRestore();
  // No stroke has been added since the failure. The press itself makes the field try again, which
  // fills the value in time for this save.
  await save();
  draw(canvas.element(), [0.1, 0.6], [0.9, 0.6]);
  await save();
  const picture = expect.stringMatching(/^data:image\/png;base64,./);
  // Two entries for three presses: the first one, while writing still failed, saved nothing.
  expect(saved).toEqual([picture, picture]);
  expect(saved[0]).not.toBe(saved[1]);
});

test('the area to sign in fits on a phone that is held sideways', async () => {
  await page.viewport(844, 390);
  show(<Signature label="Customer" />);
  const area = page.getByRole('img', { name: 'Customer' });
  const getSize = () => area.element().getBoundingClientRect();
  // The height may take 0.6 × 390 = 234 pixels, which limits the width to 234 / 0.45 = 520.
  await expect.poll(() => getSize().width).toBeGreaterThan(400);
  expect(getSize().height).toBeLessThan(260);
  await page.viewport(390, 844);
  // Upright the limit is 0.6 × 844 / 0.45, about 1125 pixels, so the screen's width decides
  // instead.
  await expect.poll(() => getSize().width).toBeGreaterThan(300);
});
