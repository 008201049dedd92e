/*
 * Removes or disables focused buttons by key and checks which control gets the focus instead. The
 * presses build on each other, so each expectation depends on the names that are left by then.
 */
import { useRef, useState } from 'react';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { show } from '~tests/show';
import { useDialogFocus } from './dialogFocus';

function Question({ onAnswer }: { onAnswer: () => void }) {
  const ref = useRef<HTMLDivElement>(null);
  useDialogFocus(ref);
  return (
    <div ref={ref} role="dialog" tabIndex={-1}>
      <button type="button" aria-label="Yes" onClick={onAnswer} />
    </div>
  );
}

/** Each name has a button that removes it. The last one asks first, and the one for all is then disabled. */
function Names() {
  const [names, setNames] = useState(['Ada', 'Ben', 'Cleo', 'Dora', 'Ezra']);
  const [asked, setAsked] = useState('');
  const remove = (name: string) => setNames(names.filter(other => other !== name));
  return (
    <main>
      <button type="button" aria-label="Add" />
      <ul>
        {names.map(name => (
          <li key={name}>
            <button
              type="button"
              aria-label={name}
              onClick={() => (name === 'Dora' ? setAsked(name) : remove(name))}
            />
          </li>
        ))}
      </ul>
      <button type="button" aria-label="Remove all" disabled={!names.length} onClick={() => setNames([])} />
      {asked && (
        <Question
          onAnswer={() => {
            // React draws both changes at once, so the button that opened the question is already
            // gone when the focus should return to it.
            remove(asked);
            setAsked('');
          }}
        />
      )}
    </main>
  );
}

test('the focus stays near its place when a key removes or disables the focused button', async () => {
  show(<Names />);
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const press = async (name: string) => {
    await expect.element(button(name)).toBeVisible();
    // Focused by script and not by a click, so that the last press is a key. Otherwise
    // `watchLostFocus` leaves the focus alone.
    (button(name).element() as HTMLElement).focus();
    await userEvent.keyboard('{Enter}');
  };
  await press('Ben');
  await expect.element(button('Cleo')).toHaveFocus();
  await press('Dora');
  await userEvent.tab();
  await userEvent.keyboard('{Enter}');
  // Dora was third of Ada, Cleo, Dora and Ezra, and Ezra has moved up into that place.
  await expect.element(button('Ezra')).toHaveFocus();
  await press('Ezra');
  // Nothing stands in third place now, so the last control left in the list is chosen.
  await expect.element(button('Cleo')).toHaveFocus();
  // This button stays on the page but is disabled, so the focus moves only after the 500 ms of
  // `WORK`.
  await press('Remove all');
  await expect.element(button('Add')).toHaveFocus();
});
