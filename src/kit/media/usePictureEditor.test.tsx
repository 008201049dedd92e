/*
 * Runs the hook in a browser page with the real tools and canvas, and checks that its mark for a
 * changed picture follows a stroke through drawing, undo and redo.
 */
import { View } from 'react-native';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { DrawingCanvas } from '~/device/drawing/DrawingCanvas';
import { draw } from '~tests/draw';
import { show } from '~tests/show';
import { Text } from '../primitives/Text';
import { EditImageActions } from './EditImageActions';
import { usePictureEditor } from './usePictureEditor';

/**
 * An empty drawing, written out in the address so that no file has to be fetched, and as large as
 * the view around the canvas.
 */
const picture = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="300" height="200"/>')}`;

/**
 * Puts `isDrawnOn` into words, so that the test can look for it on the page.
 */
function Editor() {
  const { tools, canvas, isDrawnOn } = usePictureEditor(picture);
  return (
    <View>
      <EditImageActions {...tools} handleDelete={() => {}} />
      <View style={{ width: 300, height: 200 }}>
        <DrawingCanvas {...canvas} label="Pump" />
      </View>
      <Text>{isDrawnOn ? 'Changed' : 'As it was'}</Text>
    </View>
  );
}

test('a picture is as it was once its strokes are undone', async () => {
  show(<Editor />);
  const press = (name: string) => page.getByRole('button', { name }).click();
  // The tools are disabled until the picture has loaded, so this waits for the canvas before it
  // draws.
  await expect.element(page.getByRole('button', { name: 'Undo' })).toBeEnabled();
  draw(page.getByRole('img', { name: 'Pump' }).element(), [0.2, 0.5], [0.8, 0.5]);
  await expect.element(page.getByText('Changed')).toBeVisible();
  await press('Undo');
  await expect.element(page.getByText('As it was')).toBeVisible();
  // The hook needs both its flag and a list with strokes to call a picture changed, so a redo has
  // to bring back both.
  await press('Redo');
  await expect.element(page.getByText('Changed')).toBeVisible();
});
