/*
 * A text field for several lines with a fixed height; its settings follow the caller's and so win
 * over them.
 */
import { withField } from '~/headless/forms/ControlledField';
import { TextField, type TextFieldProps } from './TextField';

export const TextArea = withField((props: TextFieldProps) => (
  <TextField
    {...props}
    multiline
    textAlignVertical="top"
    baseStyle={{ height: 100 }}
    textStyle={{ height: 100, paddingVertical: 10 }}
  />
));
