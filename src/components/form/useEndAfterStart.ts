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

interface Period {
  start: number;
  end: number;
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
    const read = (): Period => ({ start: Number(getValues(startName)), end: Number(getValues(endName)) });
    // The end counts from the period that was there before the user began to change the start. Hours and minutes are chosen
    // one after the other, so the start is often too late for a moment.
    let before = read();
    let isMoving = false;
    // The type is only there if the user has changed the field.
    const changes = watch((_, { name, type }) => {
      if (name !== startName && name !== endName) return;
      if (type && name === endName) isChosen.current = true;
      const present = read();
      const isCounted = type && name === startName && before.start && before.start < before.end;
      if (!isCounted && !isMoving) before = present;
      if (isCounted && isEditable) {
        const end = findEnd(before, present.start, isChosen.current);
        isMoving = true;
        setValue(endName, end as FieldPathValue<Values, typeof endName>, { shouldDirty: true });
        isMoving = false;
      }
      for (const other of [startName, endName])
        if (other !== name && getFieldState(other).invalid) trigger(other);
    });
    return () => changes.unsubscribe();
  }, [getFieldState, getValues, setValue, trigger, watch, startName, endName, isEditable]);
}

/** An end that the user has chosen stays, as long as it is later than the new start. */
const findEnd = ({ start, end }: Period, newStart: number, isChosen: boolean) =>
  isChosen && newStart < end ? end : newStart + end - start;
