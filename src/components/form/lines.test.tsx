/*
 * Checks that a line in a field array takes nothing over from another one that stood at the same
 * index. Batches draws a built-in and a customer's field for each line, and its buttons add,
 * remove and submit lines. What is submitted lands in a shared list, which the test empties for
 * the next row.
 */
import { type FieldValues, useFieldArray } from 'react-hook-form';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { ExtensionFieldType } from '~/schema';
import { show } from '~tests/show';
import { Button } from '../Button';
import { type AnyControl, ExtensionFieldInput, FormInputs, useForm } from '.';

const { Form, NumberInput } = FormInputs;

const sent: unknown[] = [];

/** A form with a list that has one line at first. Each line also has a field that the customer has defined. */
function Batches() {
  const { control, handleSubmit } = useForm<FieldValues>({
    defaultValues: { lines: [{ amount: '2', extensions: { Reason: 'Leaked' } }] },
  });
  const { fields, append, remove } = useFieldArray({ control: control as AnyControl, name: 'lines' });
  return (
    <>
      {fields.map(({ id }, index) => (
        <div key={id}>
          <Form control={control} name={`lines.${index}.amount`}>
            <NumberInput label="Amount" />
          </Form>
          <ExtensionFieldInput
            control={control as AnyControl}
            name={`lines.${index}.extensions.Reason`}
            type={ExtensionFieldType.TEXT}
            label="Reason"
          />
        </div>
      ))}
      <Button label="Add" onPress={() => append({ amount: '0', extensions: {} })} />
      <Button label="Remove the first" onPress={() => remove(0)} />
      <Button label="Save" onPress={handleSubmit(({ lines }) => void sent.push(lines))} />
    </>
  );
}

test.each([
  ['after', ['Remove the first', 'Add']],
  ['before', ['Add', 'Remove the first']],
])(
  'a line that is added %s another one is removed has nothing of that, and can be emptied',
  async (_, presses) => {
    show(<Batches />);
    // Either order leaves one line at index 0, where the removed one had "2" and "Leaked". In the
    // second order the new line first stands at index 1 and then moves up.
    for (const name of presses) await page.getByRole('button', { name }).click();
    await expect.element(page.getByLabelText('Reason')).toHaveValue('');

    const amount = page.getByLabelText('Amount');
    await amount.fill('');
    await expect.element(amount).toHaveValue('');
    await userEvent.type(amount, '7');
    const reason = page.getByLabelText('Reason');
    await reason.fill('Spilled');
    await reason.fill('');
    await page.getByRole('button', { name: 'Save' }).click();
    // An emptied reason is sent as an empty text, and the emptied amount doesn't fall back to its
    // default "0" before the 7 is typed.
    await expect.poll(() => sent.splice(0)).toEqual([[{ amount: '7', extensions: { Reason: '' } }]]);
  },
);
