/*
 * Draws the cards for planned, unplanned and batch parts. Each section selects its rows from the
 * store by product type and draws nothing if there are none. The rows all end in Part, which shows
 * the quantity and opens the screen of the part beside the list. Quantities come from the lines of
 * a row, so what gets staged shows up here through the selectors.
 */
import { type ComponentProps, memo } from 'react';
import { useSelector } from 'react-redux';
import { Button } from '~/components';
import { ProductItem } from '~/components/cards/ProductItem';
import { oneAtATime } from '~/core/async';
import { isSame } from '~/core/helpers/isSame';
import { type RootState, store } from '~/core/store';
import { useTranslation, writeNumber } from '~/i18n';
import { useNavigation } from '~/routing/useNavigation';
import { EProductType, ERoute } from '~/schema';
import { ProductSectionCard } from '../components/ProductSectionCard';
import { selectAvailability, selectProductsByTypes } from '../models/orderParts';
import { confirmAll } from '../rules/confirmAll';
import { getTotalQuantity } from '../rules/ledger';
import { getRowKey, type OrderRow, withUnit } from '../rules/rows';
import { useOpenPart } from './useOpenPart';

interface SectionProps {
  /**
   * Takes away the button that confirms all, and goes along to the screen that a row opens.
   */
  isLocked: boolean;
}

const { PLANNED, UNPLANNED, EXTERNAL_CATALOG, BATCH } = EProductType;

/** The second of two quick presses takes nothing, since it can't see yet what the first one takes. */
const confirmPlanned = oneAtATime(async () => {
  // Reads the store at the time of the press, not the rows last drawn, so entries made in between
  // count.
  const entries = confirmAll(selectProductsByTypes(store.getState(), PLANNED));
  // With nothing left to confirm, nothing is dispatched.
  if (entries.length) await store.dispatch.products.addStaged({ entries });
});

export function PlannedSection({ isLocked }: SectionProps) {
  const { t } = useTranslation('screens');
  const rows = useSelector((state: RootState) => selectProductsByTypes(state, PLANNED));
  if (!rows.length) return null;

  return (
    <ProductSectionCard
      title={t('Products.titles.plannedProducts')}
      icon="cart-plus"
      disableChildrenPadding
      Right={
        !isLocked && (
          <Button type="text" color="main" label={t('Products.confirmAll')} onPress={confirmPlanned} />
        )
      }
    >
      {rows.map(row => (
        <PlannedPart key={getRowKey(row)} row={row} isLocked={isLocked} />
      ))}
    </ProductSectionCard>
  );
}

function PlannedPart({ row, isLocked }: SectionProps & { row: OrderRow }) {
  // Selected for each row by itself, so a new status of one product needn't draw the whole section
  // again.
  const status = useSelector((state: RootState) => selectAvailability(state, row.Product.ProductId));
  // This sublabel replaces the plain quantity of Part. With two of three rings entered and no unit
  // it reads 2 / 3. A missing planned amount counts as 0.
  return (
    <Part
      row={row}
      isLocked={isLocked}
      disableTypeTags
      productAvailabilityStatus={status}
      sublabel={`${writeNumber(getTotalQuantity(row.lines))} / ${withUnit(row, row.Planned?.Amount ?? 0)}`}
    />
  );
}

/** Parts that the order doesn't plan, among them those from the external catalogue. */
export function UnplannedSection({ isLocked }: SectionProps) {
  const { t } = useTranslation('screens');
  const rows = useSelector((state: RootState) => selectProductsByTypes(state, UNPLANNED, EXTERNAL_CATALOG));
  if (!rows.length) return null;
  return (
    <ProductSectionCard
      title={t('Products.titles.unplannedProducts')}
      icon="playlist-plus"
      disableChildrenPadding
    >
      {rows.map(row => (
        <Part key={getRowKey(row)} row={row} isLocked={isLocked} disableTypeTags />
      ))}
    </ProductSectionCard>
  );
}

/** Planned parts come first. */
export function BatchSection({ isLocked }: SectionProps) {
  const { t } = useTranslation('screens');
  const rows = useSelector((state: RootState) => selectProductsByTypes(state, BATCH));
  if (!rows.length) return null;
  // Two filters keep the selector's order within each half: unplanned A, planned B, unplanned C
  // and planned D are listed as B, D, A, C.
  return (
    <ProductSectionCard title={t('ProductsForm.batchedProducts')} icon="playlist-plus" disableChildrenPadding>
      {[...rows.filter(({ Planned }) => Planned), ...rows.filter(({ Planned }) => !Planned)].map(row => (
        <Part
          key={getRowKey(row)}
          row={row}
          isLocked={isLocked}
          route={ERoute.PRODUCTS_BATCH_LIST}
          isPlanned={Boolean(row.Planned)}
        />
      ))}
    </ProductSectionCard>
  );
}

type PartProps = SectionProps &
  Omit<ComponentProps<typeof ProductItem>, 'row'> & {
    /**
     * Replaces the row type of ProductItem, since the quantity is added up from the lines of an
     * order row.
     */
    row: OrderRow;
    /**
     * Batch parts open their list of batches, and the others the form for one part.
     */
    route?: typeof ERoute.EDIT_PRODUCT_FORM | typeof ERoute.PRODUCTS_BATCH_LIST;
  };

/** A part with its quantity on the order. A press opens it. Most of many parts stay as they are when one is changed. */
const Part = memo(({ row, isLocked, route = ERoute.EDIT_PRODUCT_FORM, ...rest }: PartProps) => {
  // Draws the quantity again when the language changes.
  useTranslation();
  const { openBeside } = useNavigation();
  const rowKey = getRowKey(row);
  // Selects a yes or no rather than the key, so that opening another part draws only the rows
  // whose answer changes.
  const isOpen = useOpenPart(part => part.rowKey === rowKey);
  // The order of the props matters. The sublabel precedes the spread, so PlannedPart can replace
  // it; the row, the focus and the press follow it and can't be replaced.
  return (
    <ProductItem
      sublabel={withUnit(row, getTotalQuantity(row.lines))}
      {...rest}
      row={row}
      focused={isOpen}
      onPress={() => openBeside(route, { rowKey, move: ERoute.PRODUCTS_FORM, isLocked })}
    />
  );
}, isSame);
