/*
 * Lets the user edit an asset's manufacturer details and sends the changed ones in a single entry.
 * The details are turned into texts once when the screen opens, and this start serves both as the
 * default values and for the comparison in submit. Which inputs appear, and whether they can be
 * edited, comes from the manufacturer fields. One of these, the year, stands for two inputs, month
 * and year.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { FormFrame, FormInputs, schemaBuilder, useForm, useSaving } from '~/components/form';
import { store } from '~/core/store';
import { getDateLocale, getGlobalT, useTranslation } from '~/i18n';
import { selectChangedAsset } from '~/models/assets/pendingChanges';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { useManufacturerFields } from '../useAssetFields';

const { Form, NumberInput, Picker, TextInput } = FormInputs;

/**
 * Only the year has a rule. Its message is a function, so the text is looked up when the rule
 * fails and not already when the module loads, before a language may be chosen.
 */
const schema = schemaBuilder.object({
  ConstructionYear: schemaBuilder
    .number()
    .nullable()
    .integer()
    .typeError(() => getGlobalT()('commons:forms.typeError.number')),
});

/** The form for who has made the asset, and when. */
export function AssetManufacturerEditScreen() {
  const { t } = useTranslation();
  const { assetId, isAssetBrowser = false, isModal } = useRouteParams(ERoute.EDIT_ASSET_MANUFACTURER);
  // Except for "Year", a field's key is also its name in the form. It has to match a name in
  // `start`, or its input begins without a value.
  const fields = useManufacturerFields(assetId);
  // A sync must not change what the form began with.
  const [start] = useState(() => {
    const { ManufacturerDetails = {} } = selectChangedAsset(store.getState(), assetId);
    // A detail that is undefined begins as an empty text. The rest in `made` is there for the year
    // and the month, which need a conversion first.
    const { Name = '', Model = '', PartId = '', SerialId = '', Country = '', ...made } = ManufacturerDetails;
    return {
      Name,
      Model,
      PartId,
      SerialId,
      Country,
      ConstructionYear: String(made.ConstructionYear ?? ''),
      // "03" is March, and 0 stands for no month.
      ConstructionMonth: String(Number(made.ConstructionMonth) || ''),
    };
  });
  const { control, formState, handleSubmit } = useForm({ schema, defaultValues: start });
  const save = useSaving(formState.isDirty);
  const submit = handleSubmit(values => {
    // The form may hold the year as a number, while `start` has a text. As texts, 1998 and "1998"
    // are equal and don't count as a change. A value of null becomes an empty text, so clearing a
    // year of "1998" is a change and is sent as "".
    const changed = Object.entries(values)
      .map(([name, value]) => [name, String(value ?? '')] as const)
      .filter(([name, text]) => text !== start[name as keyof typeof start]);
    // The entry's value holds just the details that differ: if only the model was edited, it is {
    // Model: "X2" }, without the name or the year.
    return save(
      store.dispatch.assetUpdate.updateAsset({
        assetId,
        isAssetBrowser,
        UpdatedFields: [{ Key: 'ManufacturerDetails', Value: Object.fromEntries(changed) }],
      }),
      'screens:AssetDetails.updated',
    );
  });
  // The values run from "1" without a leading zero, as in `start`. A stored "03" begins as "3"
  // there and so finds the third month here. If the locale has no months, the picker has nothing
  // to choose from.
  const months = (getDateLocale().months ?? []).map((title, index) => ({
    key: title,
    title,
    value: String(index + 1),
  }));
  // A single editable field is enough for the form to be saved. The others stay disabled one by
  // one.
  return (
    <FormFrame
      title={t('screens:Assets.manufacturer')}
      icon="precision-manufacturing"
      isModal={isModal}
      isSaving={formState.isSubmitting}
      save={fields.some(({ isEditable }) => isEditable) ? submit : undefined}
    >
      {fields.map(({ key, label, isEditable }) =>
        key === 'Year' ? (
          <View key={key} style={styles.date}>
            <Form control={control} name="ConstructionMonth" style={styles.part}>
              <Picker label={t('commons:month')} values={months} disabled={!isEditable} />
            </Form>
            <Form control={control} name="ConstructionYear" style={styles.part}>
              <NumberInput label={t('commons:year')} disabled={!isEditable} />
            </Form>
          </View>
        ) : (
          <Form key={key} control={control} name={key}>
            <TextInput label={label} disabled={!isEditable} />
          </Form>
        ),
      )}
    </FormFrame>
  );
}

const styles = StyleSheet.create({ date: { flexDirection: 'row', gap: 10 }, part: { flex: 1 } });
