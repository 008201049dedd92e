/*
 * Types like a handheld scanner on a picker, a button and a card, and checks which keys still
 * press something. The first test stamps the events with a clock of its own, so that
 * `ignoreScannerKeys` sees exactly the gaps it is meant to see. The second sends key events that
 * lack a key.
 */
import { useState } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { Button, Card } from '~/components';
import { FormInputs } from '~/components/form';
import { show } from '~tests/show';

const batches = ['B-1', 'B 2', 'B-3'].map(value => ({ key: value, value, title: value }));

function Part({ onPress }: { onPress: (name: string) => void }) {
  const [batch, setBatch] = useState<string | string[]>('');
  return (
    <>
      <FormInputs.Picker label="Batch" values={batches} value={batch} onChange={setBatch} />
      <Card title="Pump" onPress={() => onPress('Pump')}>
        <Button label="Add" onPress={() => onPress('Add')} />
      </Card>
    </>
  );
}

test('a code that a scanner types presses no button and chooses nothing', async () => {
  // On a busy machine the keys would come more slowly than those of a scanner.
  let time = 0;
  // Keys are 0 ms apart until `time` is moved on, which is below the limit of 100. Events share
  // this getter through their prototype, so it has to be restored afterwards.
  const clock = vi.spyOn(Event.prototype, 'timeStamp', 'get').mockImplementation(() => time);
  onTestFinished(() => clock.mockRestore());
  const pressed: string[] = [];
  show(<Part onPress={name => pressed.push(name)} />);
  await page.getByRole('combobox', { name: 'Batch' }).click();
  await expect.element(page.getByRole('option', { name: 'B-1' })).toHaveFocus();
  // The blank comes 0 ms after the B and would otherwise choose the focused B-1. Both Enters are
  // ignored, since an ignored one renews `typedAt`.
  await userEvent.keyboard('B 2{Enter}{Enter}');
  await expect.element(page.getByRole('listbox')).toBeVisible();
  // Keys that move the focus can come as quickly.
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{Enter}');
  // An arrow key resets `typedAt` to -Infinity, so the Enter after it counts although no time has
  // passed. Two steps down from B-1 lead to B-3.
  await expect.element(page.getByRole('combobox', { name: 'Batch B-3' })).toBeVisible();

  for (const keys of ['B 2{Enter}', '{Enter}']) {
    for (const role of ['button', 'link']) {
      (page.getByRole(role).element() as HTMLElement).focus();
      await userEvent.keyboard(keys);
    }
    // The last sign was typed at 0, so an Enter at 150 is past the limit and presses.
    time += 150;
  }
  expect(pressed).toEqual(['Add', 'Pump']);
});

test('a field that the browser fills in causes no failure', async () => {
  show(<FormInputs.TextInput label="Name" />);
  const field = page.getByRole('textbox', { name: 'Name' });
  await expect.element(field).toBeVisible();
  const hearFailure = vi.fn((event: ErrorEvent) => event.stopImmediatePropagation());
  // An exception in a listener doesn't reach the caller of `dispatchEvent`, but shows as an error
  // event on the window.
  addEventListener('error', hearFailure, true);
  onTestFinished(() => removeEventListener('error', hearFailure, true));
  // Browsers then send these events without a key.
  for (const type of ['keydown', 'keyup']) field.element().dispatchEvent(new Event(type, { bubbles: true }));
  expect(hearFailure).not.toHaveBeenCalled();
});
