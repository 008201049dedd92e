import { useEffect, useRef } from 'react';
import type { FieldPath, FieldPathValue, FieldValues, UseFormReturn } from 'react-hook-form';

type Methods<Values extends FieldValues> = Pick<
  UseFormReturn<Values>,
  'getFieldState' | 'getValues' | 'setValue' | 'trigger' | 'watch'
>;

interface End {
  isEditable?: boolean;
  /** The form has proposed it. It moves along with every new start until the user chooses another. */
  isProposed?: boolean;
}

/**
 * Keeps the two dates of a form in order. If the user moves the start past the end, the end moves along, so that the period
 * keeps its length. If the user moves the end before the start, only the end shows the error, and another start can correct
 * it, too.
 */
export function useEndAfterStart<Values extends FieldValues>(
  { getFieldState, getValues, setValue, trigger, watch }: Methods<Values>,
  startName: FieldPath<Values>,
  endName: FieldPath<Values>,
  { isEditable = true, isProposed = false }: End = {},
) {
  const isChosen = useRef(!isProposed);
  useEffect(() => {
    const read = (name: FieldPath<Values>) => Number(getValues(name));
    let before = read(startName);
    // The type is only there if the user has changed the field.
    const changes = watch((_, { name, type }) => {
      if (name !== startName && name !== endName) return;
      const [start, end] = [read(startName), read(endName)];
      if (type && name === endName) isChosen.current = true;
      const isMoved = type && name === startName && isEditable && before && before < end;
      if (isMoved && (!isChosen.current || end <= start))
        setValue(endName, (start + end - before) as FieldPathValue<Values, typeof endName>, {
          shouldDirty: true,
        });
      before = start;
      for (const other of [startName, endName])
        if (other !== name && getFieldState(other).invalid) trigger(other);
    });
    return () => changes.unsubscribe();
  }, [getFieldState, getValues, setValue, trigger, watch, startName, endName, isEditable]);
}
