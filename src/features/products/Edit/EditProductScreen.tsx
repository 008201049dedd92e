import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { KeyboardAwareScrollView } from '~/components';
import { ActionFooter } from '~/components/ActionFooter';
import { useUnsavedInput } from '~/components/form';
import { store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { ProductInfoBlock } from '../components/ProductInfoBlock';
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
  const close = useUnsavedInput(form.isEdited);
  const title = getProductHeaderLabel(row);
  useEffect(() => {
    store.dispatch.extensionField.getExtensionField('ProductConfirmation');
  }, []);
  useEffect(() => navigation.setOptions({ title }), [navigation, title]);

  /** The list in which the part was found is closed, too. */
  const leave = isCreate ? () => navigation.navigate(ERoute.PRODUCTS_FORM) : navigation.goBack;
  const section = { form, isLocked, unit: row.ProductStock.Unit || row.Product.Unit };
  return (
    <View style={styles.screen}>
      <KeyboardAwareScrollView contentContainerStyle={styles.cards}>
        <ProductInfoBlock row={row} />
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
      </KeyboardAwareScrollView>
      <ActionFooter
        onCancel={leave}
        onSubmit={() => form.save(() => close(leave))}
        isSubmitDisabled={isLocked}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  /** Leaves room to scroll the last input above the footer. */
  cards: { gap: 10, padding: 10, paddingBottom: 80 },
});
