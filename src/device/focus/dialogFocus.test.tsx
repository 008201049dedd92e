import { useRef } from 'react';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { show } from '~tests/show';
import { useDialogFocus } from './dialogFocus';

function List() {
  const ref = useRef<HTMLDivElement>(null);
  useDialogFocus(ref);
  return (
    <div ref={ref} role="menu" tabIndex={-1} style={{ position: 'absolute', bottom: -30, height: 60 }} />
  );
}

test('the screen stays where it is when a list takes the focus that has yet to slide up', async () => {
  show(
    <main style={{ position: 'relative', flex: 1, overflow: 'hidden' }}>
      <List />
    </main>,
  );
  await expect.element(page.getByRole('menu')).toHaveFocus();
  expect(page.getByRole('main').element().scrollTop).toBe(0);
});
