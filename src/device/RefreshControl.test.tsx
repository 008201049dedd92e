/*
 * Plays finger movements as synthetic touch events on a rendered list and checks what the control
 * makes of them. `drag` tells from the cancelled or uncancelled move whether the browser would
 * have scrolled. The steps of the first test build on each other, since the mock keeps counting
 * its calls. The second test redraws the same tree and compares positions before and after.
 */
import { FlatList, Text, View } from 'react-native';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { show } from '~tests/show';
import { RefreshControl } from './RefreshControl';

const rows = Array.from({ length: 40 }, (_, index) => `Row ${index + 1}`);

/** Moves a finger down over the element. */
function drag(target: Element, by: number) {
  const send = (type: string, clientY: number) => {
    const changedTouches = [new Touch({ identifier: 1, target, clientX: 9, clientY })];
    // A lifted finger is missing from `touches` and appears only in `changedTouches`.
    const touches = type === 'touchend' ? [] : changedTouches;
    return target.dispatchEvent(
      new TouchEvent(type, { touches, changedTouches, bubbles: true, cancelable: true }),
    );
  };
  send('touchstart', 10);
  // `dispatchEvent` answers false once a listener has called `preventDefault`.
  const isFree = send('touchmove', 10 + by);
  send('touchend', 10 + by);
  return { isScrolling: isFree };
}

test('a list is read again when it is pulled down far enough at its top', async () => {
  const refresh = vi.fn();
  show(
    <View style={{ height: 300 }}>
      <FlatList
        data={rows}
        initialNumToRender={rows.length}
        renderItem={({ item }) => <Text>{item}</Text>}
        refreshControl={<RefreshControl refreshing={false} onRefresh={refresh} color="green" />}
      />
    </View>,
  );
  const row = page.getByText('Row 2', { exact: true });
  await expect.element(row).toBeVisible();
  // 40 pixels stay below the 80 that a refresh needs.
  drag(row.element(), 40);
  expect(refresh).not.toHaveBeenCalled();
  // The browser must not pull the whole list along.
  expect(drag(row.element(), 120).isScrolling).toBe(false);
  expect(refresh).toHaveBeenCalledOnce();

  const scroller = [...document.querySelectorAll('div')].find(
    element => getComputedStyle(element).overflowY === 'auto',
  );
  // Away from the top no start is noted, so the same 120 pixels must neither cancel the move nor
  // refresh again.
  if (scroller) scroller.scrollTop = 30;
  expect(drag(row.element(), 120).isScrolling).toBe(true);
  expect(refresh).toHaveBeenCalledOnce();
});

test('a list stays where it is while it is read again, with a spinner at the top of the visible part', async () => {
  const draw = (refreshing: boolean) => (
    <View style={{ height: 300 }}>
      <FlatList
        data={rows}
        initialNumToRender={rows.length}
        renderItem={({ item }) => <Text>{item}</Text>}
        refreshControl={<RefreshControl refreshing={refreshing} onRefresh={vi.fn()} color="green" />}
      />
    </View>
  );
  const redraw = show(draw(false));
  const row = page.getByText('Row 30', { exact: true });
  await expect.element(row).toBeInTheDocument();
  // Scrolls away from the top, so that the spinner has to stick to the visible part.
  row.element().scrollIntoView({ block: 'center' });
  const { top } = row.element().getBoundingClientRect();
  redraw(draw(true));
  // Fully out, the spinner lies at 1 * (36 + 10) - 36 = 10.
  await expect.poll(() => document.querySelector('[role=progressbar]')?.getBoundingClientRect().top).toBe(10);
  expect(row.element().getBoundingClientRect().top).toBe(top);
});
