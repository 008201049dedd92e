/*
 * Plays the on-screen keyboard with mocked values of the visual viewport, while focus, clicks and
 * scrolling are real. Text fields and frames take the focus, which starts the timer in
 * `followFocus`; the mocked height and scale then decide what `getHeight` and `getVisibleHeight`
 * answer. Dialog heights and `scrollY` show the results. Mocks are set after the first drawing and
 * taken back when a test ends, even if it fails.
 */
import type { ReactNode } from 'react';
import { TextInput, View } from 'react-native';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Button } from '~/components';
import { ModalDialog } from '~/components/overlays/ModalDialog';
import { show } from '~tests/show';
import { WebView } from './WebView';

const viewport = window.visualViewport as VisualViewport;

/**
 * The content is 2000 px high so that the dialog takes all the height it may have, and its size
 * shows that limit.
 */
const drawRooms = (isOpen: boolean) => (
  <>
    <TextInput aria-label="Search" />
    <ModalDialog isVisible={isOpen} title="Rooms">
      <View style={{ height: 2000 }} />
    </ModalDialog>
  </>
);

const getDialogHeight = () => page.getByRole('dialog').element().lastElementChild?.clientHeight;

test('a dialog gets the whole height once the keyboard has closed, also if the browser still tells its height', async () => {
  const draw = show(drawRooms(false));
  await page.getByLabelText('Search').click();
  // The keyboard covers the lower half of the window, or Safari says so.
  vi.spyOn(viewport, 'height', 'get').mockReturnValue(innerHeight / 2);
  onTestFinished(() => void vi.restoreAllMocks());
  viewport.dispatchEvent(new Event('resize'));
  // The field must have had the focus before this. Otherwise `canBeOpen` is false, the keyboard
  // counts as 0 high, and the dialog never gets small.
  draw(drawRooms(true));
  await expect.poll(getDialogHeight).toBeLessThan(innerHeight / 2);
  // The mock still tells half the height, so only the timer can end this: after three looks, 250
  // ms apart, without a field in focus, `getHeight` gives 0.
  await expect.poll(getDialogHeight).toBeGreaterThan(innerHeight * 0.8);
});

test('a dialog keeps its height when the user zooms in on an iPhone', async () => {
  show(drawRooms(true));
  await expect.element(page.getByRole('dialog')).toBeVisible();
  const height = getDialogHeight();
  const half = innerHeight / 2;
  vi.spyOn(viewport, 'scale', 'get').mockReturnValue(2);
  // Safari tells the visible part of the page in both cases.
  vi.spyOn(viewport, 'height', 'get').mockReturnValue(half);
  // In a window of 800 px both heights are now 400. `getVisibleHeight` takes the larger of 400 and
  // 400 * 2, so the dialog keeps its 800.
  vi.spyOn(window, 'innerHeight', 'get').mockReturnValue(half);
  onTestFinished(() => void vi.restoreAllMocks());
  viewport.dispatchEvent(new Event('resize'));
  // A poll would pass at once with the old height, so a frame goes by first in which a wrong one
  // could be drawn.
  await new Promise(requestAnimationFrame);
  expect(getDialogHeight()).toBe(height);
});

/** A page that is higher than the window, as Safari makes it for its keyboard. */
const High = ({ children }: { children?: ReactNode }) => (
  <View style={{ height: 2 * innerHeight, gap: 50 }}>{children}</View>
);

test('the document returns to its beginning after a press has left a text field, unless the user has zoomed in', async () => {
  const places: number[] = [];
  show(
    <High>
      <TextInput aria-label="Room" />
      <Button label="Next" onPress={() => places.push(scrollY)} />
    </High>,
  );
  async function typeAndPress() {
    await page.getByLabelText('Room').click();
    scrollTo(0, 50);
    await page.getByText('Next').click();
  }
  await typeAndPress();
  await expect.poll(() => scrollY).toBe(0);
  vi.spyOn(viewport, 'scale', 'get').mockReturnValue(2);
  onTestFinished(() => void vi.restoreAllMocks());
  await typeAndPress();
  // The timer ends at most 750 ms after the focus has left. Only after that does a `scrollY` of 50
  // prove that the zoomed page was left in place.
  await new Promise(resolve => setTimeout(resolve, 1000));
  expect([...places, scrollY]).toEqual([50, 50, 50]);
});

test.each([
  ['a text field', <TextInput key="" aria-label="Typed" />],
  [
    'a foreign page',
    <WebView key="" address={`${location.origin}/none`} label="Typed" onNavigate={vi.fn()} />,
  ],
])('the document returns to its beginning after %s has closed with the focus', async (_, typed) => {
  const draw = show(<High>{typed}</High>);
  await page.getByLabelText('Typed').or(page.getByTitle('Typed')).click();
  scrollTo(0, 50);
  // `High` stays twice as high as the window, so the browser has no reason of its own to give up
  // the 50 px. Only `followFocus` can scroll back.
  draw(<High />);
  await expect.poll(() => scrollY).toBe(0);
});
