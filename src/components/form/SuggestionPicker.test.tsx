import { useState } from 'react';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { Text } from '~/components';
import { Modal } from '~/components/overlays/Modal';
import { show } from '~tests/show';
import { SuggestionPicker } from './SuggestionPicker';

const people = [
  { Email: 'ada@example.com', FirstName: 'Ada', LastName: 'Lind' },
  { Email: 'ben@example.com', FirstName: 'Ben', LastName: 'Adam' },
  { Email: 'cem@example.com', FirstName: 'Cem', LastName: 'Kaya' },
];
const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
const names = () =>
  page
    .getByRole('option')
    .elements()
    .map(({ textContent }) => textContent);

let value: string;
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

  await press('Reporter Ben Adam');
  await expect.element(page.getByRole('button', { name: 'Add' })).toBeDisabled();
  await page.getByLabelText('Name').fill('The porter');
  await press('Add');
  await press('Remove The porter');
  expect(value).toBe('');
});
