/*
 * Checks which on-screen keyboard number fields ask for, depending on their limits. The cases of
 * the first test draw a measurement row, a checklist question and a form question with the same
 * limits, then read the input mode of the text boxes from the page. The last test calls
 * `getKeyboard` directly and draws nothing.
 */
import { Provider } from 'react-redux';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { ChecklistAnswerInput } from '~/components/checklist/ChecklistAnswerInput';
import { MeasurementPointRow } from '~/features/measurements/MeasurementPointRow';
import { AnswerInput } from '~/features/smartForms/Form/AnswerInput';
import { mutateChecklistBlob } from '~/models/checklists/document';
import { readSmartForm } from '~/models/smartForms/definition';
import { ChecklistTypes } from '~/schema';
import { startApp } from '~tests/app';
import { show } from '~tests/show';
import { getKeyboard } from './useTypedNumber';

const change = () => {};

/**
 * Writes the same two limits in the shapes that the three inputs take: flags beside values, a
 * validation object, and fields of the question itself. With only `most: -18`, `HasLowerLimit` is
 * false and `HasUpperLimit` true.
 */
function Inputs({ least, most }: { least?: number; most?: number }) {
  const point = {
    HasLowerLimit: least !== undefined,
    LowerLimit: least,
    HasUpperLimit: most !== undefined,
    UpperLimit: most,
  };
  const validation = { lowerLimit: least, upperLimit: most };
  const checklist = mutateChecklistBlob(
    '',
    {
      sections: [{ questions: [{ storeId: 'one' }] }],
      store: { one: { type: ChecklistTypes.NUMBER, validation } },
    },
    {},
  );
  const form = readSmartForm(
    { Items: [{ SectionId: 'all' }] },
    {
      sections: { all: { QuestionIds: [{ QuestionId: 'one' }] } },
      questions: { one: { QuestionType: 'NUMBER', LowerLimit: least, UpperLimit: most } },
      evaluationTypes: {},
    },
  );
  return (
    <>
      <MeasurementPointRow point={point} value="" isLocked={false} onChange={change} />
      {checklist.sections[0]?.questions.map(question => (
        <ChecklistAnswerInput key="" question={question} onChange={change} />
      ))}
      {form.sections[0]?.questions.map(question => (
        <AnswerInput key="" question={question} disabled={false} onChange={change} />
      ))}
    </>
  );
}

// An iPhone's keypad for decimals has no minus sign.
test.each([
  [{ least: -30, most: 60 }, 'whole keyboard'],
  [{ most: -18 }, 'whole keyboard'],
  [{ least: 0, most: 60 }, 'decimal keypad'],
  [{}, 'decimal keypad'],
])('readings and answers within %j are typed on the %s', async (limits, keyboard) => {
  const app = await startApp();
  onTestFinished(() => app.stop());
  show(
    <Provider store={app.store}>
      <Inputs {...limits} />
    </Provider>,
  );
  // Any input mode other than `decimal` counts as the whole keyboard, also a missing one.
  const getKeyboards = () =>
    page
      .getByRole('textbox')
      .elements()
      .map(field =>
        (field as HTMLInputElement).inputMode === 'decimal' ? 'decimal keypad' : 'whole keyboard',
      );
  // Comparing with three entries also fails if one of the inputs draws no text box.
  await expect.poll(getKeyboards).toEqual(Array(3).fill(keyboard));
});

test('a checklist may write its limits with a comma', () => {
  // A limit read as NaN isn't below zero, so an unread comma would give `decimal-pad` here instead
  // of `numbers-and-punctuation`.
  expect(getKeyboard(['-2,5'])).toBe(getKeyboard([-2.5]));
});
