/*
 * Draws one of the two lists of the batch form as a card with a line for each batch, and lets the
 * user add and remove lines. The lines live in the form, not here: the field array changes them,
 * and the watched values decide which batches are still on offer. Each line card gets the values
 * of the whole list, because a batch chosen on one line must disappear from the pickers of the
 * others. Nothing reaches the store until the form is saved.
 */
import { useRef } from 'react';
import { useFieldArray, useWatch } from 'react-hook-form';
import { StyleSheet, View } from 'react-native';
import { Button, Card, Row } from '~/components';
import { FormInputs } from '~/components/form';
import type { IconName } from '~/headless/Glyph';
import { useTranslation, writeNumber } from '~/i18n';
import { OwnFields } from '../components/OwnFields';
import { ProductSectionCard } from '../components/ProductSectionCard';
import type { OwnField } from '../components/useOwnFields';
import { getReturnable, toNumber } from '../rules/ledger';
import { getUnit, type OrderRow } from '../rules/rows';
import { type BatchForm, type BatchList, createLine, getBatches } from './useBatchForm';

const { Form, NumberInput, Picker, TextInput } = FormInputs;

interface BatchSectionProps {
  list: BatchList;
  title: string;
  icon: IconName;
  row: OrderRow;
  form: BatchForm;
  isLocked: boolean;
}

/** How much of which batch was taken, or returned. */
export function BatchSection({ list, title, icon, row, form, isLocked }: BatchSectionProps) {
  const { t } = useTranslation();
  const { control, fields: ownFields } = form;
  // The ids of the field array serve as keys, since new lines all have the same empty cloudId and
  // an index would shift after a removal.
  const { fields, append, remove } = useFieldArray({ control, name: list });
  // Watched, so that a change of batch on one line renders the choices of the other lines and the
  // add button again.
  const values = useWatch({ control, name: list });
  const removedAt = useRef(0);

  /** The next batch slides under the finger, so a double press must not remove that, too. */
  function removeOne(index: number) {
    // A press 200 ms after a removal is ignored, one after 500 ms counts. The start value 0 lets
    // the first press through.
    if (Date.now() - removedAt.current < 500) return;
    removedAt.current = Date.now();
    remove(index);
  }
  // If B1 is the only batch and is on an open line, no batch is left and the button goes; removing
  // that line brings it back. A batch on a locked line doesn't count as used, so more of it can be
  // entered on a new line.
  const canAdd = !isLocked && getBatches(row, list, values).length > 0;
  return (
    <ProductSectionCard
      title={title}
      icon={icon}
      Right={
        canAdd && (
          <Button type="text" color="main" label={t('commons:add')} onPress={() => append(createLine(row))} />
        )
      }
    >
      <View style={styles.lines}>
        {fields.map(({ id }, index) => (
          <BatchLineCard
            key={id}
            list={list}
            row={row}
            control={control}
            ownFields={ownFields}
            index={index}
            isLocked={isLocked}
            values={values}
            onRemove={() => removeOne(index)}
          />
        ))}
      </View>
    </ProductSectionCard>
  );
}

interface BatchLineCardProps extends Pick<BatchSectionProps, 'list' | 'row' | 'isLocked'> {
  control: BatchForm['control'];
  ownFields: OwnField[];
  index: number;
  /**
   * The lines of the whole list, not just this one, as `getBatches` has to know what the others
   * use.
   */
  values: Parameters<typeof getBatches>[2];
  onRemove: () => void;
}

function BatchLineCard(props: BatchLineCardProps) {
  const { list, row, control, ownFields, index, isLocked, values, onRemove } = props;
  const { t } = useTranslation('screens');
  const { ProductStock, lines } = row;
  // The current input, not the saved line: both quantity fields follow the batch as soon as the
  // user picks another.
  const { batchId = '', cloudId } = values[index] ?? {};
  const isReturn = list === 'returned';
  // One locked line is enough to block its own inputs, while the other lines stay open. A new line
  // has no cloudId yet and depends on the screen's lock.
  const disabled = isLocked || lines.some(line => line.cloudId === cloudId && line.isLocked);
  // For information only; the limit is checked by the form's rules. The consumed list shows the
  // plain stock, while the rule also considers what the line holds already: with a stock of 0 and
  // 4 taken, this shows 0 and yet 4 can be saved.
  const available = isReturn
    ? getReturnable(lines, batchId)
    : toNumber(ProductStock.Batches?.find(({ BatchId }) => BatchId === batchId)?.Stock);
  return (
    <Card
      disablePadding
      disableChildrenPadding
      dir="column"
      title={t('ProductsBatchList.batchTitle', { value: index + 1 })}
      Right={
        !disabled && <Button type="text" color="red500" label={t('commons:remove')} onPress={onRemove} />
      }
    >
      <View style={styles.fields}>
        <Row style={styles.line}>
          <Form control={control} name={`${list}.${index}.batchId`} style={styles.input}>
            <Picker
              label={t('ProductsBatchList.batch')}
              placeholder={t('ProductsBatchList.selectBatch')}
              fullScreen={false}
              disabled={disabled}
              values={getBatches(row, list, values, batchId).map(({ BatchId = '', Stock }) => ({
                key: BatchId,
                value: BatchId,
                title: Stock ? `${BatchId} (${writeNumber(Stock)})` : BatchId,
              }))}
            />
          </Form>
          <TextInput
            disabled
            label={t('ProductsBatchList.quantity')}
            value={writeNumber(available)}
            style={styles.small}
          />
        </Row>
        <Row style={styles.line}>
          <Form control={control} name={`${list}.${index}.quantity`} style={styles.input}>
            <NumberInput
              label={t(isReturn ? 'ProductsBatchList.quantityReturned' : 'ProductsBatchList.quantityUsed')}
              placeholder="0"
              selectTextOnFocus
              disabled={disabled || !batchId}
            />
          </Form>
          <TextInput disabled label={t('ProductsBatchList.unit')} value={getUnit(row)} style={styles.small} />
        </Row>
        <OwnFields control={control} fields={ownFields} line={`${list}.${index}`} disabled={disabled} />
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  lines: { gap: 16 },
  fields: { gap: 16, paddingTop: 6 },
  line: { alignItems: 'flex-start', gap: 10 },
  input: { flex: 1 },
  small: { width: 110 },
});
