import { useEffect } from 'react';
import { store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { PartForm } from '../components/PartForm';
import { hasReturns } from '../rules/ledger';
import { getProductHeaderLabel, type OrderRow } from '../rules/rows';
import { useSelectedRow } from '../useSelectedRow';
import { QuantitySection } from './QuantitySection';
import { useEditForm } from './useEditForm';

/** How much of a part was taken for the order, and how much was returned. */
export function EditProductScreen() {
  const row = useSelectedRow();
  return row ? <EditProduct row={row} /> : null;
}

function EditProduct({ row }: { row: OrderRow }) {
  const { isLocked = false, isCreate = false } = useRouteParams(ERoute.EDIT_PRODUCT_FORM);
  const { t } = useTranslation('screens');
  const navigation = useNavigation();
  const form = useEditForm(row);
  const title = getProductHeaderLabel(row);
  useEffect(() => {
    store.dispatch.extensionField.getExtensionField('ProductConfirmation');
  }, []);
  useEffect(() => navigation.setOptions({ title }), [navigation, title]);

  const section = { form, isLocked, unit: row.ProductStock.Unit || row.Product.Unit };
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
