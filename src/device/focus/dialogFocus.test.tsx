/*
 * Opens and closes lists built on `useDialogFocus` in a real browser and checks where the focus
 * lands and whether the screen scrolls. The components keep a step or place in their state, and
 * clicks move it on. The order of clicks matters, since a list's button is drawn only in its own
 * step.
 */
import { useRef, useState } from 'react';
import { expect, test } from 'vitest';
import { cdp, page } from 'vitest/browser';
import { show } from '~tests/show';
import { useDialogFocus } from './dialogFocus';

interface ListProps {
  bottom: number;
  entry?: string;
  onClick?: () => void;
}

function List({ bottom, entry, onClick }: ListProps) {
  const ref = useRef<HTMLDivElement>(null);
  useDialogFocus(ref);
  return (
    <div ref={ref} role="menu" tabIndex={-1} style={{ position: 'absolute', bottom, height: 60 }}>
      {entry && <button type="button" aria-label={entry} onClick={onClick} />}
    </div>
  );
}

/** Below the cards is a button with a list of statuses. It is gone while the chosen one is being checked. */
function Order() {
  const [step, setStep] = useState('work');
  // The button and its list vanish together, and the question follows 50 ms later. So `Finish` is
  // gone by then and can't be the question's opener.
  const check = () => {
    setStep('check');
    setTimeout(setStep, 50, 'question');
  };
  return (
    <div>
      <main style={{ height: 200, overflow: 'auto' }}>
        {['Times', 'Documents'].map(card => (
          <button key={card} type="button" aria-label={card} style={{ display: 'block', height: 300 }} />
        ))}
      </main>
      {['work', 'choice'].includes(step) && (
        <button type="button" aria-label="Finish" onClick={() => setStep('choice')} />
      )}
      {step === 'choice' && <List bottom={0} entry="Partly" onClick={check} />}
      {step === 'question' && <List bottom={0} entry="Cancel" onClick={() => setStep('work')} />}
    </div>
  );
}

test('the screen stays where it is when a list takes the focus that has yet to slide up', async () => {
  show(
    <main style={{ position: 'relative', flex: 1, overflow: 'hidden' }}>
      <List bottom={-30} />
    </main>,
  );
  await expect.element(page.getByRole('menu')).toHaveFocus();
  // Hidden overflow can still be scrolled by a focus, which would move `main` to show the lower 30
  // of the list's 60 pixels.
  expect(page.getByRole('main').element().scrollTop).toBe(0);
});

test('a screen stays where it is when presses close what lies over it, and the button that opened it is gone', async () => {
  show(<Order />);
  for (const name of ['Finish', 'Partly', 'Cancel']) await page.getByRole('button', { name }).click();
  await expect.element(page.getByRole('button', { name: 'Documents' })).toHaveFocus();
  // `Documents` starts 300 pixels down in a view 200 high, so scrolling to it would show here.
  expect(page.getByRole('main').element().scrollTop).toBe(0);
});

/** Each list opens the next one in its place. */
function Lists() {
  // Also serves as the list's `key`, so each step mounts a new element with its own opener instead
  // of reusing the last one.
  const [place, setPlace] = useState(0);
  const next = ['', 'Second', 'Third', 'Close'][place];
  return (
    <main>
      <button type="button" aria-label="Lists" onClick={() => setPlace(1)} />
      <button type="button" aria-label="Other" />
      {place > 0 && (
        <List
          key={place}
          bottom={0}
          entry={next}
          onClick={() => setPlace(next === 'Close' ? 0 : place + 1)}
        />
      )}
    </main>
  );
}

test('the focus returns to where it was before the first of several lists, and closed lists leave the memory', async () => {
  show(<Lists />);
  await page.getByRole('button', { name: 'Lists' }).click();
  // Taken while the first list is open. A plain variable would itself keep the element in memory.
  const first = new WeakRef(page.getByRole('menu').element());
  for (const name of ['Second', 'Third']) await page.getByRole('button', { name }).click();
  // The third list must be open: noting its opener makes the closed second list lead straight to
  // `Lists`, no longer to a button inside the first one.
  await expect.element(page.getByRole('button', { name: 'Close' })).toBeVisible();
  await expect
    .poll(async () => {
      await cdp().send('HeapProfiler.collectGarbage');
      return first.deref();
    })
    .toBeUndefined();
  await page.getByRole('button', { name: 'Close' }).click();
  await expect.element(page.getByRole('button', { name: 'Lists' })).toHaveFocus();
});
