/*
 * Tests the picker together with its modal in a real browser. A small component holds the chosen
 * value as a form would and copies it to a variable that the tests read. The first test follows a
 * value from search to removal, the second covers the open list with other dialogs.
 */
import { useState } from 'react';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { Text } from '~/components';
import { Modal } from '~/components/overlays/Modal';
import { dialogs } from '~/core/dialogs';
import { ask } from '~/core/questions';
import { show } from '~tests/show';
import { SuggestionPicker } from './SuggestionPicker';

/**
 * "AD" is in Ada's names and address and in Ben's last name, but nowhere in Cem's record. So one
 * search checks both the keys and that case doesn't matter.
 */
const people = [
  { Email: 'ada@example.com', FirstName: 'Ada', LastName: 'Lind' },
  { Email: 'ben@example.com', FirstName: 'Ben', LastName: 'Adam' },
  { Email: 'cem@example.com', FirstName: 'Cem', LastName: 'Kaya' },
];
/**
 * Exact, since otherwise a part of a name would match too, in any case.
 */
const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
/**
 * Reads the rows at the moment of the call, so it has to be polled until the list has been
 * filtered. The rows show first names only.
 */
const names = () =>
  page
    .getByRole('option')
    .elements()
    .map(({ textContent }) => textContent);

let value: string;
/**
 * The modal is mounted beside the picker, which only asks for it to be shown.
 */
function Reporter() {
  const [email, setEmail] = useState('');
  value = email;
  return (
    <>
      <SuggestionPicker
        label="Reporter"
        type="combined"
        values={people}
        valueKey="Email"
        mappingKey={['FirstName', 'LastName']}
        value={email}
        onChangeText={setEmail}
        freeText={{ label: 'Name' }}
        renderItem={({ item }) => <Text>{item.FirstName}</Text>}
      />
      <Modal />
    </>
  );
}

test('a person is found by name or address, and another text can be typed', async () => {
  show(<Reporter />);
  await press('Reporter Search...');
  await page.getByPlaceholder('Search...').fill('AD');
  await expect.poll(names).toEqual(['Ada', 'Ben']);
  await page.getByRole('option', { name: 'Ben' }).click();
  expect(value).toBe('ben@example.com');

  // The button is now named after the chosen person, whose name is joined from both mapping keys.
  // The typed porter below is no record, so the text itself serves as the name.
  await press('Reporter Ben Adam');
  await expect.element(page.getByRole('button', { name: 'Add' })).toBeDisabled();
  await page.getByLabelText('Name').fill('The porter');
  await press('Add');
  await press('Remove The porter');
  expect(value).toBe('');
});

test('a list keeps what was typed while messages and a question cover it, until a logout drops them all', async () => {
  show(<Reporter />);
  await press('Reporter Search...');
  const search = page.getByPlaceholder('Search...');
  await search.fill('AD');
  // Not awaited yet: the promise is settled by the press on "Yes" further down, and waiting here
  // would block the test.
  const answer = ask('Correct?', 'The order was refused.', { text: 'Yes' });
  await expect.element(page.getByText('Correct?')).toBeVisible();
  const tell = (title: string) =>
    dialogs.showModal({ title, showClose: true, children: 'Not yours any more' });
  // "Pump" is told twice but closed once, so a repeated message must not open a second dialog. The
  // last one told is closed first.
  for (const title of ['Pump', 'Pump', 'Boiler']) tell(title);
  for (const title of ['Boiler', 'Pump']) {
    const message = page.getByRole('dialog', { name: title });
    await message.getByText('Close', { exact: true }).click();
    await expect.element(message).not.toBeInTheDocument();
  }
  await press('Yes');
  expect(await answer).toBe(true);
  await expect.element(search).toHaveFocus();
  await expect.element(search).toHaveValue('AD');

  // This time the message stays open, so that closing everything has both it and the list beneath
  // to remove.
  tell('Pump');
  await expect.element(search).not.toBeVisible();
  dialogs.closeAll();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
});
