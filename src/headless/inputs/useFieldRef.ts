import { type Ref, useImperativeHandle, useRef } from 'react';
import type { TextInput } from 'react-native';

/** A reference to an input's text field that the input itself can use beside the caller's. */
export function useFieldRef(ref?: Ref<TextInput>) {
  const field = useRef<TextInput>(null);
  useImperativeHandle(ref, () => field.current as TextInput);
  return field;
}
