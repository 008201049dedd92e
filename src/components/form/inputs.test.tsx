import { useState } from 'react';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { Text } from '~/kit';
import { show } from '~tests/show';
import { FormInputs, schemaBuilder, useAsyncEffect, useForm } from '.';

const { Picker, TagInput, UnitInput } = FormInputs;

function Pressure() {
  const [value, setValue] = useState('');
  return <UnitInput label="Pressure" value={value} onChange={setValue} />;
}

test.each([
  ['1,5,3', '1.5'],
  ['abc', ''],
  ['0.0', '0'],
  ['007', '7'],
  ['0.0000001', '0.0000001'],
])('a number field left with %j in it holds %j', async (typed, left) => {
  show(<Pressure />);
  await userEvent.type(page.getByLabelText('Pressure'), typed);
  await userEvent.tab();
  await expect.element(page.getByLabelText('Pressure')).toHaveValue(left);
});

test('pasted tags stay apart, and separators alone are none', async () => {
  const sent: string[][] = [];
  show(<TagInput label="Tags" value="a" onChange={tags => sent.push(tags)} />);
  await page.getByLabelText('Tags').fill('b; c');
  await userEvent.keyboard(';{Enter}');
  expect(sent).toEqual([['a', 'b', 'c']]);
});

const parts = ['Pump', 'Valve', 'Filter'].map((title, index) => ({
  key: `K${index}`,
  value: `${index}`,
  title,
}));

function Part() {
  const [value, setValue] = useState<string | string[]>('1');
  return (
    <Picker
      label="Part"
      allowSearch
      value={value}
      onChange={setValue}
      values={parts}
      disabledValues={['2']}
    />
  );
}

test('a closed picker tells its value; its list is searched by title and key', async () => {
  show(<Part />);
  await page.getByRole('combobox', { name: 'Part Valve' }).click();
  await userEvent.keyboard('k2');
  const options = page.getByRole('option');
  await expect.element(options).toHaveTextContent('Filter');
  await expect.element(options).toHaveAttribute('aria-disabled', 'true');
  await userEvent.keyboard('{Backspace}0{ArrowDown}{Enter}');
  await expect.element(page.getByRole('combobox', { name: 'Part Pump' })).toBeVisible();
});

const answers: Record<string, (text: string) => void> = {};

function Order() {
  const [order, setOrder] = useState('first');
  const { loading, data } = useAsyncEffect(
    () =>
      new Promise<string>(resolve => {
        answers[order] = resolve;
      }),
    undefined,
    [order],
  );
  return <Text onPress={() => setOrder('second')}>{`${order}: ${loading ? 'loading' : data}`}</Text>;
}

test('only what belongs to the present arguments is shown', async () => {
  show(<Order />);
  await page.getByText('first: loading').click();
  await expect.element(page.getByText('second: loading')).toBeVisible();
  answers.second?.('new');
  answers.first?.('old');
  await expect.element(page.getByText('second: new')).toBeVisible();
});

const strict = schemaBuilder.object({ Title: schemaBuilder.string().required() });
const lax = schemaBuilder.object({ Title: schemaBuilder.string() });

function Changing() {
  const { formState, updateSchema } = useForm({ schema: strict, defaultValues: { Title: '' } });
  return <Text onPress={() => updateSchema(lax)}>{formState.isValid ? 'valid' : 'not valid'}</Text>;
}

test('a new schema judges the form at once', async () => {
  show(<Changing />);
  await page.getByText('not valid').click();
  await expect.element(page.getByText(/^valid$/)).toBeVisible();
});
