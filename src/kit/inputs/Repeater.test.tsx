/*
 * Works through a repeater in a browser: adding an entry, typing into it and removing another. A
 * small component holds the value and prints it, so each step can be read from the page.
 */
import { useState } from 'react';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { Repeater, TextInput } from '~/kit';
import { show } from '~tests/show';

function Rooms() {
  const [rooms, setRooms] = useState<unknown[]>(['Cellar', 'Hall', 'Attic']);
  return (
    <>
      <Repeater value={rooms} onChange={setRooms} invalidEntries={rooms.map(room => room === 'Attic')}>
        <TextInput label="Room" />
      </Repeater>
      <output>{rooms.join(', ')}</output>
    </>
  );
}

test('a new entry is open to be typed into, and a double press removes a single one', async () => {
  show(<Rooms />);
  const press = (name: string) => page.getByRole('button', { name });
  // Only the open entry renders its input, so this finds a single field, whichever entry is open.
  const room = page.getByLabelText('Room', { exact: true });
  await expect.element(press('Entry 3')).toHaveAttribute('aria-invalid', 'true');
  await press('Add another entry').click();
  await room.fill('Roof');
  await expect.element(page.getByRole('status')).toHaveTextContent('Cellar, Hall, Attic, Roof');
  await press('Entry 1').click();
  // The first click removes 'Cellar' and closes the entries. If the next one were open, its button
  // would get the second click and 'Hall' would go as well.
  await press('Remove entry').dblClick();
  await expect.element(page.getByRole('status')).toHaveTextContent('Hall, Attic, Roof');
});
