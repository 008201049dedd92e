/*
 * Renders one card with a row for each line input: its quantity, its unit and the own fields, all
 * bound to one shared edit form through the input's name. Nothing is kept here, so a row shows
 * what the form holds. Removing goes through the form too: it enters the quantity 0 and leaves the
 * row in place, and nothing is staged until the form is saved.
 */
import { StyleSheet, View } from 'react-native';
import { Button, Row } from '~/components';
import { FormInputs } from '~/components/form';
import type { IconName } from '~/headless/Glyph';
import { useTranslation } from '~/i18n';
import { OwnFields } from '../components/OwnFields';
import { ProductSectionCard } from '../components/ProductSectionCard';
import type { EditForm, LineInput } from './useEditForm';

const { Form, NumberInput, TextInput } = FormInputs;

interface QuantitySectionProps {
  title: string;
  icon: IconName;
  form: EditForm;
  inputs: LineInput[];
  /**
   * Stands in where a line has no unit of its own, as in the place for a new line.
   */
  unit?: string;
  isLocked: boolean;
}

/** The lines with which a part was taken, or those with which it was returned. */
export function QuantitySection({ title, icon, inputs, ...props }: QuantitySectionProps) {
  return (
    <ProductSectionCard title={title} icon={icon}>
      <View style={styles.lines}>
        {inputs.map(input => (
          <QuantityRow key={input.name} input={input} {...props} />
        ))}
      </View>
    </ProductSectionCard>
  );
}

interface QuantityRowProps extends Omit<QuantitySectionProps, 'title' | 'icon' | 'inputs'> {
  input: LineInput;
}

function QuantityRow({ input: { name, line }, form, unit, isLocked }: QuantityRowProps) {
  const { t } = useTranslation();
  const { control, fields, remove } = form;
  // Either the whole form is locked or just this line. `getSchema` leaves locked lines without
  // rules, so the inputs of such a line have to stay disabled.
  const disabled = isLocked || line?.isLocked;
  return (
    <View style={styles.line}>
      {line && !disabled && (
        <Button
          type="text"
          color="red500"
          label={t('commons:remove')}
          onPress={() => remove(name)}
          style={styles.remove}
        />
      )}
      <Row style={styles.quantity}>
        <Form control={control} name={`${name}.quantity`} style={styles.number}>
          <NumberInput
            label={t('screens:Products.quantity')}
            placeholder="0"
            selectTextOnFocus
            disabled={disabled}
          />
        </Form>
        <TextInput
          label={t('screens:Products.unit')}
          value={line?.unit || unit}
          disabled
          style={styles.unit}
        />
      </Row>
      <OwnFields control={control} fields={fields} line={name} disabled={disabled} />
    </View>
  );
}

const styles = StyleSheet.create({
  lines: { gap: 24, paddingTop: 6 },
  line: { gap: 16 },
  remove: { alignSelf: 'flex-end' },
  quantity: { alignItems: 'flex-start', gap: 10 },
  number: { flex: 1 },
  unit: { width: 90 },
});
