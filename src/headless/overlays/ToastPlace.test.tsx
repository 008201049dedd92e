import { useEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { Pressable, ScrollView, View } from 'react-native';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Alert, Button, Text } from '~/kit';
import { show } from '~tests/show';
import { ToastPlace } from './ToastPlace';

const getEdges = (name: string) => page.getByText(name, { exact: true }).element().getBoundingClientRect();
/** How far above a button the toast stands. */
const getDistance = (name: string) => Math.round(getEdges(name).top - getEdges('Saved').bottom);

test('a toast stands at the bottom over what scrolls, clear of footers and open dialogs, and lets presses through', async () => {
  const press = vi.fn();
  show(<Screen press={press} />);
  await expect.element(page.getByText('Saved')).toBeVisible();
  expect(innerHeight - getEdges('Saved').bottom).toBe(60);
  const { x, y } = getEdges('Saved');
  (document.elementFromPoint(x + 1, y + 1) as HTMLElement).click();
  expect(press).toHaveBeenCalledOnce();

  await page.getByText('Show footer').click();
  await expect.poll(() => getDistance('Continue')).toBeGreaterThanOrEqual(8);
  expect(getDistance('Continue')).toBeLessThan(30);

  // The text fills the screen, so the button stands at its lower end.
  Alert.show('Refused', 'Somebody else has taken it. '.repeat(200), [{ text: 'Close' }]);
  await expect.poll(() => getDistance('Close')).toBeGreaterThanOrEqual(8);
  expect(getDistance('Close')).toBeLessThan(30);
  expect(
    document.elementFromPoint(innerWidth / 2, getEdges('Saved').y)?.closest('[role=dialog]'),
  ).toBeTruthy();
});

test('a toast that comes with the end of a form shows only at its place on the next screen', async () => {
  show(<Screen press={vi.fn()} hasNext />);
  await expect.element(page.getByText('Saved')).toBeInTheDocument();
  const toast = page.getByText('Saved').element();
  await vi.waitUntil(() => toast.checkVisibility({ opacityProperty: true }), {
    interval: 5,
    timeout: 45_000,
  });
  expect(getDistance('Continue')).toBeGreaterThanOrEqual(8);
});

function Screen({ press, hasNext = false }: { press: () => void; hasNext?: boolean }) {
  const [hasFooter, setFooter] = useState(false);
  useEffect(() => {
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
