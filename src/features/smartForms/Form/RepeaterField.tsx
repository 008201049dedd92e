/*
 * Edits a list of rows that share the same fields. The kit's repeater works on one flat list of
 * cells, so rows are flattened on the way in and cut into rows again on the way out. The repeater
 * hands each cell's value and handler to a RepeatedInput, which picks the input by the field's
 * type. Each cell is a single text, even where several options are chosen.
 */
import { sliceIntoChunks } from '~/core/helpers/lists';
import { useTranslation } from '~/i18n';
import { Picker, Repeater, TextInput } from '~/kit';
import { isStandalone, type RepeatedField } from '~/models/smartForms/definition';
import { hasUnread } from '~/models/smartForms/evaluate';
import { SmartformQuestionType as Type } from '~/schema';
import { DateTimeInput, DayInput } from './dateInputs';

interface Props {
  fields: RepeatedField[];
  /** For each entry a list with one text per field. */
  value: (string | string[])[];
  onChange: (rows: string[][]) => void;
  disabled: boolean;
}

/** Entries that all have the same fields. Only the fields of the first one can be required. */
export function RepeaterField({ fields, value, onChange, disabled }: Props) {
  // Without fields there is no row length by which the cells could be cut.
  if (!fields.length) return null;
  // Missing cells are filled up, since one gap would shift every later cell. With two fields,
  // `[['a'], ['b', 'c']]` becomes `['a', '', 'b', 'c']`, and cutting by two gives `[['a', ''],
  // ['b', 'c']]`.
  const cells = value.flatMap(row => fields.map((_, index) => row[index] ?? ''));
  return (
    <Repeater
      value={cells}
      onChange={changed => onChange(sliceIntoChunks(changed.map(String), fields.length))}
      invalidEntries={value.map(row => hasUnread(fields, row))}
      requiredEntries={[fields.map(({ required }) => required)]}
      disabled={disabled}
    >
      {fields.map((field, index) => (
        <RepeatedInput key={index.toString()} field={field} />
      ))}
    </Repeater>
  );
}

interface InputProps {
  field: RepeatedField;
  // The repeater adds these.
  value?: string;
  onChange?: (value: string) => void;
  required?: boolean;
  disabled?: boolean;
}

function RepeatedInput({ field: { type, title, options }, value = '', onChange, ...rest }: InputProps) {
  const { t } = useTranslation('screens');
  // Standalone types have no input inside a row. Leaving here also narrows `type`, without which
  // the check in the default case would not compile.
  if (isStandalone(type)) return null;
  const input = { ...rest, label: title || t('SmartForm.answer'), value, onChange };
  switch (type) {
    case Type.SHORT_TEXT:
      return <TextInput {...input} />;
    case Type.NUMBER:
      return <TextInput {...input} type="number" />;
    case Type.DATE:
      return <DayInput {...input} label={title || t('SmartForm.date')} />;
    case Type.DATE_TIME:
      return <DateTimeInput {...input} label={title} />;
    case Type.SINGLE_CHOICE:
      return <Picker {...input} data={options} onChange={chosen => onChange?.(String(chosen))} autoClose />;
    case Type.MULTIPLE_CHOICE:
      // Chosen options are kept as one text: `['a', 'b']` is stored as "a,b" and split again for
      // the picker. This relies on options without commas. An empty text needs its own case,
      // because splitting it would give `['']`, a list with one entry.
      return (
        <Picker
          {...input}
          data={options}
          multiSelect
          value={value ? value.split(',') : []}
          onChange={chosen => onChange?.(String(chosen))}
        />
      );
    default:
      // Does not compile if a known type is missing above.
      (type) satisfies never;
      return null;
  }
}
