/*
 * Chooses an input by the type of a question and turns what the user does there into an
 * `AnswerChange`. Texts, dates, choices and repeated rows travel as `Values`, while signatures and
 * uploads travel as `picture`. No answer is kept here, so a change takes effect once the caller
 * has applied it and passed the new answer or picture back in.
 */
import { useTranslation } from '~/i18n';
import { Checkbox, Picker, Radio, Signature, TextArea, TextInput, Upload } from '~/kit';
import type { FormQuestion } from '~/models/smartForms/definition';
import type { Answer } from '~/models/smartForms/evaluate';
import type { AnswerChange, FormContent } from '~/models/smartForms/writeForm';
import { SmartformQuestionType as Type } from '~/schema';
import { DateTimeInput, DayInput } from './dateInputs';
import { RepeaterField } from './RepeaterField';

interface Props {
  question: FormQuestion;
  answer?: Answer;
  picture?: FormContent['pictures'][string];
  disabled: boolean;
  onChange: (change: AnswerChange) => void;
}

/** Longer lists of options open from a field. */
const MOST_BUTTONS = 5;

/** The input for the answer to a question. Kinds of questions that the app doesn't know have none. */
export function AnswerInput({ question, answer, picture, disabled, onChange }: Props) {
  const { t } = useTranslation('screens');
  const { type, options, required } = question;
  const values = answer?.Values ?? [];
  // For a repeater `Values` holds rows, which are lists. The inputs for a single text get an empty
  // one in that case, as they do when there is no answer yet.
  const value = typeof values[0] === 'string' ? values[0] : '';
  // Typing "Ada" gives `['Ada']`, but an empty text gives `[]` and not `['']`, so a cleared field
  // leaves no value behind.
  const change = (value: unknown) => onChange({ Values: value ? [String(value)] : [] });
  const input = { label: t('SmartForm.answer'), required, disabled };

  switch (type) {
    case Type.SINGLE_CHOICE:
      // Five options still show as buttons; with six they move into a picker.
      return options.length > MOST_BUTTONS ? (
        <Picker {...input} data={options} value={value} onChange={change} autoClose />
      ) : (
        <Radio {...input} options={options} value={value} onChange={change} />
      );
    case Type.MULTIPLE_CHOICE: {
      // The whole new list replaces the old one. Passing it through `change` would join it into
      // one text, such as "a,b".
      const changeAll = (chosen: unknown) => onChange({ Values: chosen as string[] });
      return options.length > MOST_BUTTONS ? (
        <Picker {...input} data={options} value={values} onChange={changeAll} multiSelect />
      ) : (
        <Checkbox {...input} options={options} value={values} onChange={changeAll} />
      );
    }
    case Type.SHORT_TEXT:
      return <TextInput {...input} value={value} onChange={change} />;
    case Type.LONG_TEXT:
      return <TextArea {...input} value={value} onChange={change} />;
    case Type.NUMBER:
      return <TextInput {...input} type="number" limits={question.limits} value={value} onChange={change} />;
    case Type.DATE:
      return <DayInput {...input} label={t('SmartForm.date')} value={value} onChange={change} />;
    case Type.DATE_TIME:
      // The label has to follow the spread, since it takes away the one that `input` brings along.
      return <DateTimeInput {...input} label={undefined} value={value} onChange={change} />;
    case Type.SIGNATURE:
      return (
        <Signature
          {...input}
          label={t('SmartForm.signature')}
          value={picture?.base64}
          onChange={signature => onChange({ picture: signature ? toPicture(signature) : null })}
        />
      );
    // Uses the first file of the list. An empty list becomes null, like a cleared signature.
    case Type.UPLOAD:
      return (
        <Upload
          label={t('SmartForm.upload')}
          disabled={disabled}
          value={picture}
          onChange={([file]) => onChange({ picture: file ?? null })}
        />
      );
    case Type.REPEATER_FIELD:
      return (
        <RepeaterField
          fields={question.fields}
          value={values}
          disabled={disabled}
          onChange={Values => onChange({ Values })}
        />
      );
    default:
      // Does not compile if a known type has no input.
      (type) satisfies never;
      // Still reached at run time when the data hold a type that the schema doesn't list.
      return null;
  }
}

/** The signature comes as a data address. */
const toPicture = (base64: string) => ({
  base64,
  name: 'SIGNATURE',
  extension: 'jpg',
  mimetype: 'image/jpg',
  size: 0,
});
