import { schemaBuilder } from '~/components/form';
import { numberOf } from '~/core/helpers/numbers';
import { getGlobalT } from '~/i18n';
import { getOwnFieldRules, type OwnField } from '../components/useOwnFields';
import { getAvailable, getPlannedRest, getReturnable, toNumber } from '../rules/ledger';
import { isTakeable, type OrderRow } from '../rules/rows';
import type { LineInput } from './useEditForm';

const { object, string } = schemaBuilder;

/** The rules for the lines that can be changed. `readRow` answers the part as it is when the user saves. */
export function getSchema(inputs: LineInput[], fields: OwnField[], readRow: () => OrderRow) {
  const t = getGlobalT('commons');
  const open = inputs.filter(({ line }) => !line?.isLocked);
  return object(
    Object.fromEntries(
      open.map(({ name, isReturn, line }) => {
        const quantity = string()
          .defined()
          .test(
            'number',
            t('forms.typeError.number'),
            // What the catalogue has sold can stay.
            (text = '', { createError }) =>
              !text ||
              text === String(line?.quantity) ||
              isQuantity(readRow(), numberOf(text)) ||
              (numberOf(text) > 0 && createError({ message: t('forms.typeError.wholeNumber') })),
          )
          .test(
            'limit',
            t(isReturn ? 'forms.validation.lessThan' : 'forms.validation.lessThanTotal'),
            text => toNumber(text) <= getLimit(readRow(), isReturn, line?.cloudId),
          );
        return [name, object({ quantity, extensions: getOwnFieldRules(fields) })];
      }),
    ),
  );
}

const isQuantity = (row: OrderRow, quantity: number) => quantity >= 0 && isTakeable(row, quantity);

function getLimit(row: OrderRow, isReturn: boolean, cloudId?: string) {
  const { IsExternal, Planned, ProductStock, lines } = row;
  // The back end may have processed the line itself since the form was opened.
  const others = lines.filter(line => line.cloudId !== cloudId);
  if (isReturn) return getReturnable(others);
  if (IsExternal) return Number.POSITIVE_INFINITY;
  if (Planned) return getPlannedRest(Planned.Amount, others);
  return getAvailable(ProductStock, lines.find(line => line.cloudId === cloudId)?.held);
}
