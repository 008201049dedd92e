import { type Ref, useImperativeHandle, useRef } from 'react';
import type { TextInput } from 'react-native';

/** An input's own reference to its text field; the caller's reaches the same. */
export function useFieldRef(ref?: Ref<TextInput>) {
  const field = useRef<TextInput>(null);
  useImperativeHandle(ref, () => field.current as TextInput);
  return field;
}
