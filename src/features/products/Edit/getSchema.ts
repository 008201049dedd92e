import { schemaBuilder } from '~/components/form';
import { getGlobalT } from '~/i18n';
import type { selectMobileSettingsProductConfirmationEF } from '~/models/settings/mobileSettings';
import { getAvailable, getPlannedRest, getReturnable, toNumber } from '../rules/ledger';
import type { OrderRow } from '../rules/rows';
import type { LineInput, LineValues } from './useEditForm';

const { mixed, object, string } = schemaBuilder;

export type Fields = NonNullable<ReturnType<typeof selectMobileSettingsProductConfirmationEF>>;

/** The rules for the lines that can be changed. `readRow` answers the part as it is when the user saves. */
export function getSchema(inputs: LineInput[], fields: Fields, readRow: () => OrderRow) {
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
            // Only the catalogue sells parts of a litre. Such a quantity can stay.
            (text = '') => /^\s*\d*\s*$/.test(text) || text === String(line?.quantity),
          )
          .test(
            'limit',
            t(isReturn ? 'forms.validation.lessThan' : 'forms.validation.lessThanTotal'),
            text => toNumber(text) <= getLimit(readRow(), isReturn, line?.cloudId),
          );
        return [name, object({ quantity, extensions: getFieldRules(fields) })];
      }),
    ),
  );
}

function getLimit(row: OrderRow, isReturn: boolean, cloudId?: string) {
  const { IsExternal, Planned, ProductStock, lines } = row;
  if (isReturn) return getReturnable(lines);
  if (IsExternal) return Number.POSITIVE_INFINITY;
  if (Planned) return getPlannedRest(Planned.Amount, lines);
  return getAvailable(ProductStock, lines.find(line => line.cloudId === cloudId)?.held);
}

/** Required fields are only asked for where there is a quantity. */
function getFieldRules(fields: Fields) {
  const isFilled = mixed().test(
    'required',
    getGlobalT()('commons:forms.typeError.required'),
    (value, { from }) => {
      const { quantity } = (from?.[1]?.value ?? {}) as Partial<LineValues>;
      return !toNumber(quantity) || [value].flat().some(Boolean);
    },
  );
  const required = fields.filter(({ isRequired }) => isRequired);
  return object(Object.fromEntries(required.map(({ Property }) => [Property, isFilled])));
}
