import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Card, KeyboardAwareScrollView } from '~/components';
import { ActionFooter } from '~/components/ActionFooter';
import { ExtensionFieldInput, getExtensionFieldPayload, useForm, useUnsavedInput } from '~/components/form';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectExtensionFieldList } from '~/models/assets/extensionField';
import { deserializeExtensionFields } from '~/models/assets/extensionFieldValues';
import { selectWorkOrderCreationSettings } from '~/models/settings/workOrderCreationSettings';
import { selectSettings } from '~/models/settings/workOrderSettings';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';

type FieldSettings = Record<string, { IsEditable?: boolean; IsMandatory?: boolean }> | undefined;
type Values = { extensions: Record<string, string | string[]> };

const isEmpty = (value: unknown) => [value].flat().every(one => !one);

/** Lets the technician correct the fields of an order that the customer has defined, also before the work begins. */
export function ExtensionFieldsScreen() {
  const { t } = useTranslation();
  const { goBack } = useNavigation();
  const { order, extensionFields } = useRouteParams(ERoute.EXTENSION_FIELDS);
  const { OrderId, OrderTypeId = '' } = order;
  const definitions = useSelector((state: RootState) => selectExtensionFieldList(state, 'WorkOrder'));
  const editing = useSelector(
    (state: RootState) => selectSettings(state, 'ExtensionField', OrderId) as FieldSettings,
  );
  const creation = useSelector(
    (state: RootState) =>
      selectWorkOrderCreationSettings(state, OrderTypeId)?.ExtensionField as FieldSettings,
  );
  const [start] = useState(
    (): Values => ({
      extensions: deserializeExtensionFields(order) as Values['extensions'],
    }),
  );
  const { control, formState, watch } = useForm({ defaultValues: start });
  const { dirtyFields, isDirty } = formState;
  const { extensions } = watch();
  const [isSaving, setSaving] = useState(false);
  const close = useUnsavedInput(isDirty);
  useEffect(() => {
    store.dispatch.extensionField.getExtensionField('WorkOrder');
  }, []);

  const shown = Object.keys(extensionFields).flatMap(name => {
    const definition = definitions.find(({ Property }) => Property === name);
    if (!definition) return [];
    const key = `WorkOrder~${name}`;
    const isEditable = editing?.[key]?.IsEditable === true;
    const required = creation?.[key]?.IsMandatory === true;
    // Nobody can fill in a field that can't be edited.
    const isMissing = required && isEditable && isEmpty(extensions[name]);
    return [{ definition, isEditable, required, isMissing }];
  });

  /** Sends only what was changed. The office may have changed the other fields meanwhile. */
  async function save() {
    const changed = Object.keys(dirtyFields.extensions ?? {});
    setSaving(true);
    try {
      await store.dispatch.orders.editOrderExtensionFields(
        Object.fromEntries(changed.map(name => [name, extensions[name] ?? ''])),
      );
      close();
    } catch {
      // The user has been told, and the input stays.
    } finally {
      setSaving(false);
    }
  }
  return (
    <View style={styles.screen}>
      <KeyboardAwareScrollView contentContainerStyle={styles.cards}>
        <Card icon="note-alt" title={t('screens:OrderDetails.card.header')} dir="column">
          <View style={styles.fields}>
            {shown.map(({ definition, isEditable, required, isMissing }) => {
              const { key, ...field } = getExtensionFieldPayload(definition);
              return (
                <ExtensionFieldInput
                  key={key}
                  {...field}
                  control={control}
                  required={required}
                  disabled={!isEditable}
                  error={isMissing ? { message: t('commons:forms.typeError.required') } : undefined}
                />
              );
            })}
          </View>
        </Card>
      </KeyboardAwareScrollView>
      <ActionFooter
        onCancel={goBack}
        onSubmit={save}
        isSubmitDisabled={!isDirty || shown.some(({ isMissing }) => isMissing)}
        loading={isSaving}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  cards: { padding: 8, paddingBottom: 40 },
  fields: { gap: 20, paddingTop: 8 },
});
