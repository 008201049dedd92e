import { ExtensionFieldInput, getExtensionFieldPayload } from '~/components/form';
import type { AnyControl } from '~/headless/forms/useForm';
import type { OwnField } from './useOwnFields';

interface OwnFieldsProps {
  control: AnyControl;
  fields: OwnField[];
  /** Where the form holds the line, if it has several. */
  line?: string;
  disabled?: boolean;
}

/** The inputs for the fields that the customer has defined for a line. */
export const OwnFields = ({ control, fields, line, disabled }: OwnFieldsProps) =>
  fields.map(definition => {
    const { key, name, ...input } = getExtensionFieldPayload(definition);
    return (
      <ExtensionFieldInput
        key={key}
        {...input}
        control={control}
        name={line ? `${line}.${name}` : name}
        required={definition.isRequired}
        disabled={disabled}
      />
    );
  });
