/*
 * Looks up the product row that the route names and shows its batches in one form, with a section
 * for consumed and one for returned quantities. Both sections share the form's control, so a
 * single save validates and stages the two lists together.
 */
import { useSelector } from 'react-redux';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { PartForm } from '../components/PartForm';
import { selectRow } from '../models/orderParts';
import { hasReturns } from '../rules/ledger';
import type { OrderRow } from '../rules/rows';
import { BatchSection } from './BatchSection';
import { useBatchForm } from './useBatchForm';

/** How much of which batch of a product was taken for the order, and how much was returned. */
export function BatchListScreen() {
  const { rowKey, isLocked = false, isCreate = false } = useRouteParams(ERoute.PRODUCTS_BATCH_LIST);
  const row = useSelector((state: RootState) => selectRow(state, rowKey));
  // Without a row there is nothing to edit, so the screen stays empty. The split into two
  // components also means that the form takes its initial values, which it reads just once, from a
  // row that exists.
  return row ? <Batches row={row} isLocked={isLocked} isCreate={isCreate} /> : null;
}

interface Props {
  row: OrderRow;
  isLocked: boolean;
  isCreate: boolean;
}

function Batches({ row, isLocked, isCreate }: Props) {
  const { t } = useTranslation('screens');
  const form = useBatchForm(row, isCreate);
  const section = { row, form, isLocked };
  return (
    <PartForm row={row} form={form} isLocked={isLocked} isCreate={isCreate}>
      <BatchSection {...section} list="consumed" title={t('Products.titles.consumed')} icon="star" />
      {hasReturns(row.lines) && (
        <BatchSection {...section} list="returned" title={t('Products.titles.returned')} icon="arrow-left" />
      )}
    </PartForm>
  );
}
