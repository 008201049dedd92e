import { useEffect } from 'react';
import type { FieldPath, FieldPathValue, FieldValues, UseFormReturn } from 'react-hook-form';

type Methods<Values extends FieldValues> = Pick<
  UseFormReturn<Values>,
  'getFieldState' | 'getValues' | 'setValue' | 'trigger' | 'watch'
>;

/**
 * Keeps the two dates of a form in order. If the user moves the start past the end, the end moves along, so that the period
 * keeps its length. If the user moves the end before the start, only the end shows the error, and another start can correct
 * it, too.
 */
export function useEndAfterStart<Values extends FieldValues>(
  { getFieldState, getValues, setValue, trigger, watch }: Methods<Values>,
  startName: FieldPath<Values>,
  endName: FieldPath<Values>,
  isEndEditable = true,
) {
  useEffect(() => {
    const read = (name: FieldPath<Values>) => Number(getValues(name));
    let before = read(startName);
    const changes = watch((_, { name }) => {
      if (name !== startName && name !== endName) return;
      const [start, end] = [read(startName), read(endName)];
      const isPassed = before && before < end && end <= start;
      if (name === startName && isPassed && isEndEditable)
        setValue(endName, (start + end - before) as FieldPathValue<Values, typeof endName>, {
          shouldDirty: true,
        });
      before = start;
      for (const other of [startName, endName])
        if (other !== name && getFieldState(other).invalid) trigger(other);
    });
    return () => changes.unsubscribe();
  }, [getFieldState, getValues, setValue, trigger, watch, startName, endName, isEndEditable]);
}
