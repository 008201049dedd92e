import { useEffect, useState } from 'react';
import { useForm } from '~/components/form';
import { store } from '~/core/store';
import { isSameInput } from '~/headless/forms/isSameInput';
import { EStagedProductMode } from '~/schema';
import { useOwnFields } from '../components/useOwnFields';
import { selectHasComponents, selectRow } from '../models/orderParts';
import { type Line, type StagedEntry, toNumber } from '../rules/ledger';
import { getRowKey, isSerialRow, type OrderRow, toEntry } from '../rules/rows';
import { getSchema } from './getSchema';

/** A line that the form shows, or the place for a new one. */
export interface LineInput {
  /** The name of its values in the form. Ids aren't used for this, since they may contain points. */
  name: string;
  isReturn: boolean;
  line?: Line;
}

interface LineValues {
  quantity: string;
  extensions: Record<string, unknown>;
}

const { ADD, RETURN, REMOVE_RETURN } = EStagedProductMode;

/**
 * The form for the quantities of a part. It is filled once: no sync replaces what the user types. The limits are those of
 * the moment when the user saves.
 */
export function useEditForm(row: OrderRow) {
  const [inputs] = useState(() => getInputs(row.lines));
  const [defaultValues] = useState(() =>
    Object.fromEntries(inputs.map(({ name, line }) => [name, toValues(line)])),
  );
  const { control, formState, handleSubmit, setValue, updateSchema } = useForm<Record<string, LineValues>>({
    defaultValues,
  });
  const fields = useOwnFields();
  const key = getRowKey(row);
  useEffect(() => {
    updateSchema(getSchema(inputs, fields, () => selectRow(store.getState(), key) ?? row));
  }, [updateSchema, inputs, fields, key, row]);

  return {
    control,
    inputs,
    fields,
    isEdited: formState.isDirty,
    isSaving: formState.isSubmitting,
    remove: (name: string) => setValue(`${name}.quantity`, '0', { shouldDirty: true, shouldValidate: true }),

    /** Stages what the user has changed. An empty quantity changes nothing. */
    save: (onSaved: () => void) =>
      handleSubmit(async values => {
        const { lines } = selectRow(store.getState(), key) ?? row;
        const entries = inputs.flatMap(input => {
          const entered = values[input.name];
          const isChanged = !isSameInput(entered, defaultValues[input.name]);
          return entered?.quantity.trim() && isChanged
            ? getEntries(row, { ...input, line: input.line ?? findNew(lines, input) }, entered)
            : [];
        });
        if (entries.length) await store.dispatch.products.addStaged({ entries });
        onSaved();
      })(),
  };
}

const toValues = (line?: Line): LineValues => ({
  quantity: line?.quantity ? String(line.quantity) : '',
  extensions: line?.extensions ?? {},
});

/** The lines, each kind followed by the place for a new one, if there is none that can still be changed. */
function getInputs(lines: Line[]): LineInput[] {
  const sentState = ({ held }: Line) => held?.CloudStatusControl?.SentToBackend ?? 'none';
  const sorted = lines.toSorted((one, other) =>
    sentState(one) < sentState(other) ? -1 : Number(sentState(one) !== sentState(other)),
  );
  return [false, true].flatMap(isReturn => {
    const own: (Line | undefined)[] = sorted.filter(line => line.isReturn === isReturn);
    const isOpen = own.some(line => !line?.isLocked);
    return (isOpen ? own : [...own, undefined]).map((line, index) => ({
      name: `${isReturn ? 'returned' : 'consumed'}${index}`,
      isReturn,
      line,
    }));
  });
}

/** The line that was staged since the form was opened, such as by "Confirm All" beside it. */
const findNew = (lines: Line[], { isReturn }: LineInput) =>
  lines.find(line => !line.held && line.isReturn === isReturn);

function getEntries(
  row: OrderRow,
  { isReturn, line }: LineInput,
  { quantity: text, extensions }: LineValues,
): StagedEntry[] {
  const quantity = Number(text);
  if (!isReturn && isSerialRow(row) && selectHasComponents(store.getState())) {
    const component = { componentId: '', serialId: '' };
    return Array.from({ length: quantity }, () =>
      toEntry(row, { mode: ADD, quantity: 1, component, extensions }),
    );
  }
  const cloudId = line?.cloudId;
  if (isReturn && !quantity && line?.held)
    return [toEntry(row, { mode: REMOVE_RETURN, cloudId, quantity: toNumber(line.held.Quantity) })];
  return [toEntry(row, { mode: isReturn ? RETURN : ADD, cloudId, quantity, extensions })];
}

export type EditForm = ReturnType<typeof useEditForm>;
