import { TextField, type TextFieldProps } from './TextField';

/** The keyboard doesn't correct the keys and names for which people search. */
export const SearchBar = (props: TextFieldProps) => (
  <TextField autoCorrect={false} spellCheck={false} {...props} leftIcon="search" />
);
