import { TextField, type TextFieldProps } from './TextField';

export const SearchBar = (props: TextFieldProps) => <TextField {...props} leftIcon="search" />;
