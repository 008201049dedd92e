/*
 * Shows the product and lets the user pick one of its serial numbers and, for a product with
 * batches, the batch. The component watches the serial number in the form; when another one is
 * chosen, it works out the batch and hands it to the parent, which writes it back to the form.
 * Numbers held by other units of the same product are read from the store and disabled.
 */
import { useEffect, useRef } from 'react';
import { useWatch } from 'react-hook-form';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { FormInputs } from '~/components/form';
import { distinct } from '~/core/helpers/lists';
import type { AnyControl } from '~/headless/forms/useForm';
import { useTranslation } from '~/i18n';
import { OwnFields } from '../components/OwnFields';
import type { OwnField } from '../components/useOwnFields';
import { selectComponents } from '../models/orderParts';
import { isSameProduct } from '../rules/ids';
import { isBatchRow } from '../rules/rows';
import type { ExchangeComponent } from '../rules/units';

const { Form, Picker, TextInput } = FormInputs;

interface SerialFieldsProps {
  control: AnyControl;
  component: ExchangeComponent;
  fields: OwnField[];
  isLocked: boolean;
  /** The batch with which the form was opened. */
  formerBatch: string;
  /**
   * Gets an empty text if no batch lists the chosen number, which clears the batch of the number
   * before.
   */
  onBatchFound: (batchId: string) => void;
}

/** The product, and which of its units is built in. The batch follows from the serial number, if it is known. */
export function SerialFields({ control, component, fields, isLocked, ...props }: SerialFieldsProps) {
  const { formerBatch, onBatchFound } = props;
  const { t } = useTranslation();
  // `former` is the serial number that the store holds for this unit, not the one chosen in the
  // form at the moment.
  const { componentId, Product, ProductStock, ProductText, serialId: former } = component;
  const { Batches = [], SerialIds = [] } = ProductStock;
  // Units of other products don't count, so an equal serial number there bars nothing here.
  const others = useSelector(selectComponents).filter(
    other => other.componentId !== componentId && isSameProduct(other.Product.ProductId, Product.ProductId),
  );
  const serialId: string = useWatch({ control, name: 'serialId' });
  // Starts with the number the form opened with, so the first run of the effect changes nothing
  // and the filled batch survives.
  const last = useRef(serialId);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only another serial number changes the batch
  useEffect(() => {
    // Clearing the number leaves the batch alone. With M-1 and B1 at opening, choosing M-2 looks
    // up B2 in the stock, and going back to M-1 restores B1 from `formerBatch`.
    if (!serialId || serialId === last.current) return;
    last.current = serialId;
    const found = Batches.find(({ SerialIds }) => SerialIds?.includes(serialId))?.BatchId ?? '';
    // The stock may no longer list a unit that was built in.
    onBatchFound(serialId === former ? formerBatch : found);
  }, [serialId]);

  const toItem = (id: string) => ({ key: id, value: id, title: id });
  return (
    <View style={styles.fields}>
      <TextInput disabled label={t('screens:ProductsList.productId')} value={Product.ProductId} />
      <TextInput disabled label={t('commons:description')} value={ProductText.Text} />
      <Form control={control} name="serialId">
        <Picker
          label={t('commons:serialId')}
          required
          allowScanner
          allowSearch
          fullScreen={false}
          disabled={isLocked}
          // A unit that was built in may no longer be in stock.
          values={distinct([...SerialIds, former]).map(toItem)}
          disabledValues={others.map(other => other.serialId)}
        />
      </Form>
      {isBatchRow(component) && (
        <Form control={control} name="batchId">
          <Picker
            label={t('screens:ProductsBatchList.batch')}
            placeholder={t('screens:ProductsBatchList.selectBatch')}
            required
            disabled={isLocked}
            values={Batches.map(({ BatchId = '' }) => toItem(BatchId))}
          />
        </Form>
      )}
      <OwnFields control={control} fields={fields} disabled={isLocked} />
    </View>
  );
}

const styles = StyleSheet.create({ fields: { gap: 16, paddingTop: 6 } });
