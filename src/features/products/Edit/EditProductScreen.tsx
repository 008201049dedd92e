/*
 * Finds the part that the route names and edits its quantities in one form, split into consumed
 * and returned inputs. The form holds both kinds in a single list, which is filtered by `isReturn`
 * for the two sections, so they are saved together.
 */
import { useLayoutEffect } from 'react';
import { useSelector } from 'react-redux';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { PartForm } from '../components/PartForm';
import { selectRow } from '../models/orderParts';
import { hasReturns } from '../rules/ledger';
import { getProductHeaderLabel, getUnit, type OrderRow } from '../rules/rows';
import { QuantitySection } from './QuantitySection';
import { useEditForm } from './useEditForm';

/** How much of a part was taken for the order, and how much was returned. */
export function EditProductScreen() {
  const { rowKey, isLocked = false, isCreate = false } = useRouteParams(ERoute.EDIT_PRODUCT_FORM);
  const row = useSelector((state: RootState) => selectRow(state, rowKey));
  // The row can be absent from the store, and then nothing is drawn. The inner component can
  // therefore rely on a row for its form and title.
  return row ? <EditProduct row={row} isLocked={isLocked} isCreate={isCreate} /> : null;
}

interface Props {
  row: OrderRow;
  isLocked: boolean;
  isCreate: boolean;
}

function EditProduct({ row, isLocked, isCreate }: Props) {
  const { t } = useTranslation('screens');
  const navigation = useNavigation();
  const form = useEditForm(row);
  const title = getProductHeaderLabel(row);
  // A layout effect sets the header before the screen is painted, so no other title flashes up. It
  // runs again if the label of the part changes.
  useLayoutEffect(() => navigation.setOptions({ title }), [navigation, title]);

  const section = { form, isLocked, unit: getUnit(row) };
  return (
    <PartForm row={row} form={form} isLocked={isLocked} isCreate={isCreate}>
      <QuantitySection
        {...section}
        title={t('Products.titles.consumed')}
        icon="star"
        inputs={form.inputs.filter(({ isReturn }) => !isReturn)}
      />
      {hasReturns(row.lines) && (
        <QuantitySection
          {...section}
          title={t('Products.titles.returned')}
          icon="arrow-left"
          inputs={form.inputs.filter(({ isReturn }) => isReturn)}
        />
      )}
    </PartForm>
  );
}
