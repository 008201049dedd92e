/*
 * Checks the fading of long lists by the brightness of what is drawn, not by the style. The
 * content is black, so an edge gets brighter where the mask lets the ground through. Drawing
 * another height or setting `scrollTop` leads to a new mask a little later, so the results are
 * polled.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { readBrightness } from '~tests/readBrightness';
import { show } from '~tests/show';

const listOf = (height: number) => (
  <div role="listbox" style={{ width: 100, height: 200, overflow: 'auto' }}>
    <div style={{ height, background: 'black' }} />
  </div>
);

test('a list fades towards each edge behind which there is more, and nowhere else', async () => {
  const render = show(listOf(200));
  await expect.element(page.getByRole('listbox')).toBeVisible();
  const list = page.getByRole('listbox').element();
  const fades = async (edge: 'top' | 'bottom') => Number(await readBrightness(list, edge)) > 100;
  const expectFades = (...expected: [above: boolean, below: boolean]) =>
    expect.poll(async () => [await fades('top'), await fades('bottom')]).toEqual(expected);

  await expectFades(false, false);
  render(listOf(400));
  await expectFades(false, true);
  // The list is 400 px high in a box of 200, so 100 px are hidden on both sides, and each edge
  // fades over the full 48.
  list.scrollTop = 100;
  await expectFades(true, true);
  list.scrollTop = 200;
  await expectFades(true, false);
  render(listOf(200));
  await expectFades(false, false);
});

test('a menu whose rows are further apart fades as far as it names', async () => {
  const row = (height: number) => <div style={{ height, background: 'black' }} />;
  show(
    <div data-shows-more={96} role="menu" style={{ width: 100, height: 400, overflow: 'auto' }}>
      {row(340)}
      {row(340)}
    </div>,
  );
  // The first row ends at 340 px. A fade of 96 begins at 304 and reaches it; the usual 48 would
  // begin at 352, in the second row, and leave this one black.
  const first = () => page.getByRole('menu').element().children[0] as Element;
  await expect.element(page.getByRole('menu')).toBeVisible();
  await expect.poll(() => readBrightness(first(), 'bottom')).toBeGreaterThan(40);
});
