/*
 * Shows one row for each form that selectProductForms answers, and no card at all if there are
 * none. A press opens the form beside the list and hands on the ids of its product and checklist
 * along with the lock, so that a locked list opens locked forms. The open screen's parameters
 * decide in turn which row is focused.
 */
import { StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import { Item } from '~/components';
import { useTranslation } from '~/i18n';
import { selectProductForms } from '~/models/checklists/productForms';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import { ProductSectionCard } from '../components/ProductSectionCard';
import { useOpenPart } from './useOpenPart';

/** Parts that aren't kept in stock. Each is described by a form. */
export function NonStockSection({ isLocked }: { isLocked: boolean }) {
  const { t } = useTranslation('screens');
  const { openBeside } = useNavigation();
  // Undefined while the open screen has no productId among its parameters, as with a part in
  // stock.
  const openId = useOpenPart(({ productId }) => productId);
  const forms = useSelector(selectProductForms);
  // Has to follow the hooks, which React needs in the same order at each drawing.
  if (!forms.length) return null;
  return (
    <ProductSectionCard title={t('NonStockProducts.navHeader')} icon="cart-plus" disableChildrenPadding>
      {forms.map(({ productId, checklistId, title }) => (
        <Item
          key={productId}
          type="navigation"
          focused={productId === openId}
          style={styles.row}
          onPress={() =>
            openBeside(ERoute.NON_STOCK_PRODUCT_FORM, {
              productId,
              checklistId,
              isLocked,
              move: ERoute.PRODUCTS_FORM,
            })
          }
        >
          {title}
        </Item>
      ))}
    </ProductSectionCard>
  );
}

/** The texts begin where those of the parts in stock do. */
const styles = StyleSheet.create({ row: { paddingHorizontal: 10 } });
