/*
 * Checks in a real browser where a toast stands and when it can be seen. The tests draw a toast
 * with a `bottom` of 60, bring up a footer, a dialog or unfolded actions, and compare the edges of
 * the texts on the page. Positions are mostly polled, since the toast moves only after the others
 * have appeared.
 */
import { useEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { Pressable, ScrollView, View } from 'react-native';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Alert, Button, Text } from '~/kit';
import { show } from '~tests/show';
import { ToastPlace } from './ToastPlace';
import { Unfolded } from './Unfolded';

const getEdges = (name: string) => page.getByText(name, { exact: true }).element().getBoundingClientRect();
/** How far above a button the toast stands. */
const getDistance = (name: string) => Math.round(getEdges(name).top - getEdges('Saved').bottom);

test('a toast stands at the bottom over what scrolls, clear of footers and open dialogs, and lets presses through', async () => {
  const press = vi.fn();
  show(<Screen press={press} />);
  await expect.element(page.getByText('Saved')).toBeVisible();
  // Without an on-screen keyboard the larger of 60 and 0 + 10 applies.
  expect(innerHeight - getEdges('Saved').bottom).toBe(60);
  const { x, y } = getEdges('Saved');
  // `elementFromPoint` passes over elements that take no pointer events, so it finds the card
  // under the toast, and the click bubbles up to its `onPress`.
  (document.elementFromPoint(x + 1, y + 1) as HTMLElement).click();
  expect(press).toHaveBeenCalledOnce();

  await page.getByText('Show footer').click();
  // The footer begins 70 above the lower edge, so a toast left at 60 would overlap its button. The
  // upper bound below makes sure that the toast stays near it.
  await expect.poll(() => getDistance('Continue')).toBeGreaterThanOrEqual(8);
  expect(getDistance('Continue')).toBeLessThan(30);

  // The text fills the screen, so the button stands at its lower end.
  Alert.show('Refused', 'Somebody else has taken it. '.repeat(200), [{ text: 'Close' }]);
  await expect.poll(() => getDistance('Close')).toBeGreaterThanOrEqual(8);
  expect(getDistance('Close')).toBeLessThan(30);
  // The point lies on the toast, which lets it through. Finding the dialog there shows that the
  // toast lies over it, not beside it.
  expect(
    document.elementFromPoint(innerWidth / 2, getEdges('Saved').y)?.closest('[role=dialog]'),
  ).toBeTruthy();
});

test('a toast that comes with the end of a form shows only at its place on the next screen', async () => {
  show(<Screen press={vi.fn()} hasNext />);
  await expect.element(page.getByText('Saved')).toBeInTheDocument();
  const toast = page.getByText('Saved').element();
  // Looks every 5 milliseconds for the first moment of visibility, and the distance is then
  // measured once, without polling. A toast that showed at its old place first would fail.
  await vi.waitUntil(() => toast.checkVisibility({ opacityProperty: true }), {
    interval: 5,
    timeout: 45_000,
  });
  expect(getDistance('Continue')).toBeGreaterThanOrEqual(8);
});

test.each([
  ['a message that must be read moves above', false],
  ['any other message hides meanwhile', true],
])('once a button unfolds its actions, %s', async (_, isBrief) => {
  const fold = vi.fn();
  // The toast keeps its position among the children whether or not the actions are there, so React
  // keeps its element, and `toast` stays valid after a redraw.
  const draw = (isOpen: boolean) => (
    <View style={{ flex: 1 }}>
      {isOpen && (
        <Unfolded onClose={fold} style={{ position: 'absolute', bottom: 0, width: '100%', height: 300 }} />
      )}
      <ToastPlace bottom={60} isBrief={isBrief}>
        <Text>Saved</Text>
      </ToastPlace>
    </View>
  );
  const redraw = show(draw(false));
  await expect.element(page.getByText('Saved')).toBeInTheDocument();
  const toast = page.getByText('Saved').element();
  const isVisible = () => toast.checkVisibility({ opacityProperty: true });
  await expect.poll(isVisible).toBe(true);
  const { bottom } = getEdges('Saved');
  redraw(draw(true));
  await expect.poll(isVisible).toBe(!isBrief);
  // The actions are 300 high and the toast keeps 8 above them, which makes 308. A brief one is
  // hidden but doesn't move.
  await expect.poll(() => getEdges('Saved').bottom).toBe(isBrief ? bottom : innerHeight - 308);
  redraw(draw(false));
  // Gives false while the toast is hidden, so the poll ends only once it is both visible and back
  // at its place.
  await expect.poll(() => isVisible() && getEdges('Saved').bottom).toBe(bottom);
});

function Screen({ press, hasNext = false }: { press: () => void; hasNext?: boolean }) {
  const [hasFooter, setFooter] = useState(false);
  useEffect(() => {
    // The footer comes after the toast has been mounted, and `flushSync` puts it on the page
    // before the timer's callback ends.
    if (hasNext) setTimeout(() => flushSync(() => setFooter(true)), 50);
  }, [hasNext]);
  return (
    <View style={{ flex: 1 }}>
      <ScrollView>
        <Button onPress={() => setFooter(true)}>Show footer</Button>
        {Array.from({ length: 40 }, (_, row) => (
          <Pressable key={row.toString()} role="button" onPress={press} style={{ height: 40 }}>
            <Text>A card</Text>
          </Pressable>
        ))}
      </ScrollView>
      {hasFooter && (
        <View style={{ position: 'absolute', bottom: 70, width: '100%' }}>
          <Button>Continue</Button>
        </View>
      )}
      <ToastPlace bottom={60}>
        <Text>Saved</Text>
      </ToastPlace>
    </View>
  );
}
