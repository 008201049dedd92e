import { useEffect, useState } from 'react';
import { schemaBuilder, useForm } from '~/components/form';
import { numberOf } from '~/core/helpers/numbers';
import { store } from '~/core/store';
import { getGlobalT } from '~/i18n';
import { EStagedProductMode } from '~/schema';
import { getOwnFieldRules, type OwnField, useOwnFields } from '../components/useOwnFields';
import { selectRow } from '../models/orderParts';
import { getAvailable, getReturnable, type Line, toNumber } from '../rules/ledger';
import { getRowKey, isTakeable, type OrderRow, toEntry } from '../rules/rows';

/** A quantity from one batch. */
interface BatchLine {
  /** Empty for a new line. */
  cloudId: string;
  batchId: string;
  quantity: string;
  extensions: Record<string, unknown>;
}

export type BatchList = 'consumed' | 'returned';

type BatchValues = { [List in BatchList]: BatchLine[] };

const { array, object, string } = schemaBuilder;
const { ADD, RETURN } = EStagedProductMode;

/**
 * The form for a product that is kept in batches. It is filled once: no sync replaces what the user types. With
 * `isCreate` it begins with a new line, unless the order has one that can still be changed.
 */
export function useBatchForm(row: OrderRow, isCreate: boolean) {
  const [defaultValues] = useState(() => getValues(row, isCreate));
  const { control, formState, handleSubmit, updateSchema } = useForm<BatchValues>({ defaultValues });
  const fields = useOwnFields();
  const key = getRowKey(row);
  useEffect(() => {
    updateSchema(getSchema(fields, () => selectRow(store.getState(), key) ?? row));
  }, [updateSchema, fields, key, row]);
  const { isDirty, isSubmitting } = formState;

  return {
    control,
    fields,
    isEdited: isDirty,
    isSaving: isSubmitting,

    /** Stages the lines as the user leaves them. */
    save: (onSaved: () => void) =>
      handleSubmit(async values => {
        if (isDirty)
          await store.dispatch.products.addStaged({ entries: getEntries(row, defaultValues, values) });
        onSaved();
      })(),
  };
}

/** A new line already has its batch if there is only one. */
export const createLine = ({ ProductStock: { Batches = [] } }: OrderRow): BatchLine => ({
  cloudId: '',
  batchId: (Batches.length === 1 && Batches[0]?.BatchId) || '',
  quantity: '0',
  extensions: {},
});

function getValues(row: OrderRow, isCreate: boolean): BatchValues {
  const read = (isWanted: boolean) =>
    row.lines
      .filter(({ isReturn, quantity }) => isReturn === isWanted && quantity)
      .map(({ cloudId, batchId, quantity, extensions }) => ({
        cloudId,
        batchId,
        quantity: String(quantity),
        extensions,
      }));
  const isOpen = row.lines.some(({ isLocked, isReturn, quantity }) => !isLocked && !isReturn && quantity);
  return {
    consumed: isCreate && !isOpen ? [...read(false), createLine(row)] : read(false),
    returned: read(true),
  };
}

function getEntries(row: OrderRow, before: BatchValues, after: BatchValues) {
  return (['consumed', 'returned'] as const).flatMap(list => {
    const isReturn = list === 'returned';
    const entered = after[list].map(({ cloudId }) => cloudId);
    const free = row.lines.filter(({ cloudId }) => !entered.includes(cloudId));
    const lines = after[list].map(line =>
      line.cloudId ? line : { ...line, cloudId: findLine(free, line, isReturn)?.cloudId ?? '' },
    );
    const kept = lines.map(({ cloudId }) => cloudId);
    const removed = before[list]
      .filter(({ cloudId }) => cloudId && !kept.includes(cloudId))
      .map(line => ({ ...line, quantity: '0' }));
    return [...removed, ...lines].map(({ quantity, ...line }) =>
      toEntry(row, { ...line, mode: isReturn ? RETURN : ADD, quantity: toNumber(quantity) }),
    );
  });
}

/**
 * The line of the same batch. A batch that was removed and is entered again gets this one back. The line may also have been staged
 * since the form was opened.
 */
const findLine = (lines: Line[], { batchId }: BatchLine, isReturn: boolean) =>
  lines.find(
    ({ held, isLocked, ...line }) =>
      batchId && (held ? held.BatchId : line.batchId) === batchId && line.isReturn === isReturn && !isLocked,
  );

/** The rules for both lists. `readRow` answers the product as it is when the user saves. */
function getSchema(fields: OwnField[], readRow: () => OrderRow) {
  const t = getGlobalT('commons');
  const getRules = (isReturn: boolean) =>
    array()
      .of(
        object({
          cloudId: string().defined(),
          batchId: string().defined(),
          quantity: string()
            .defined()
            .test(
              'number',
              t('forms.typeError.number'),
              // What the catalogue has sold can stay.
              (text, { parent, createError }) =>
                isTakeable(readRow(), numberOf(text)) ||
                readRow().lines.some(
                  ({ cloudId, quantity }) => cloudId === parent.cloudId && text === String(quantity),
                ) ||
                (numberOf(text) > 0 && createError({ message: t('forms.typeError.wholeNumber') })),
            )
            .test('positive', t('forms.validation.moreThan', { value: 0 }), text => toNumber(text) >= 0)
            .test(
              'limit',
              t(isReturn ? 'forms.validation.lessThan' : 'forms.validation.lessThanTotal'),
              (text, { parent }) => toNumber(text) <= getLimit(readRow(), parent as BatchLine, isReturn),
            ),
          // A booked line can't be completed any more.
          extensions: getOwnFieldRules(fields).when('cloudId', ([cloudId], rules) =>
            readRow().lines.some(line => line.cloudId === cloudId && line.isLocked) ? object() : rules,
          ),
        }),
      )
      .defined();
  return object({ consumed: getRules(false), returned: getRules(true) });
}

function getLimit({ ProductStock, lines }: OrderRow, input: BatchLine, isReturn: boolean) {
  const { batchId, cloudId } = input;
  const line = cloudId ? lines.find(line => line.cloudId === cloudId) : findLine(lines, input, isReturn);
  if (line?.isLocked) return Number.POSITIVE_INFINITY;
  return isReturn
    ? getReturnable(lines, batchId)
    : batchId
      ? getAvailable(ProductStock, line?.held, batchId)
      : 0;
}

/** The batches that a line of this list can take. Each batch can only be on one line that is still open. */
export function getBatches(
  { ProductStock, lines }: OrderRow,
  list: BatchList,
  values: BatchLine[],
  own = '',
) {
  const locked = lines.filter(({ isLocked }) => isLocked);
  const isLocked = (id: string) => locked.some(({ cloudId }) => cloudId === id);
  const used = values.filter(({ cloudId }) => !isLocked(cloudId)).map(({ batchId }) => batchId);
  return (ProductStock.Batches ?? []).filter(({ BatchId = '', Stock }) => {
    if (BatchId === own) return true;
    const isOffered = list === 'consumed' || locked.some(({ batchId }) => batchId === BatchId);
    return toNumber(Stock) >= 0 && isOffered && !used.includes(BatchId);
  });
}

export type BatchForm = ReturnType<typeof useBatchForm>;
