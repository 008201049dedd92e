/*
 * Builds a form at run time from the definitions of the customer's fields. The route brings the
 * order and says which fields have something to show, the definitions in the store say what they
 * look like, and two kinds of settings decide which can be edited and which must be filled. The
 * start values are taken from the order once; on saving, only what differs from them goes to the
 * store.
 */
import { useState } from 'react';
import { useSelector } from 'react-redux';
import {
  type AnyControl,
  ExtensionFieldInput,
  FormFrame,
  getExtensionFieldPayload,
  useForm,
  useSaving,
} from '~/components/form';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { canBeFilled, selectExtensionFieldList } from '~/models/assets/extensionField';
import { selectWorkOrderCreationSettings } from '~/models/settings/workOrderCreationSettings';
import { selectSettings } from '~/models/settings/workOrderSettings';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute, type ExtensionFieldIdEnum, ExtensionFieldType, type RecordOf } from '~/schema';

type Values = { [Field in ExtensionFieldIdEnum]?: string | string[] };

/** The form for the fields of an order that the customer has defined. */
export function ExtensionFieldsScreen() {
  const { t } = useTranslation();
  const { extensionFields, order } = useRouteParams(ERoute.EXTENSION_FIELDS);
  const definitions = useSelector((state: RootState) => selectExtensionFieldList(state, 'WorkOrder'));
  // A field without an entry and one with an empty entry are both dropped, since neither has a
  // length above 0.
  const shown = definitions.filter(({ Property = '' }) => extensionFields[Property]?.length);
  const settings = useSelector((state: RootState) => selectSettings(state, 'ExtensionField', order.OrderId));
  const creation = useSelector((state: RootState) =>
    selectWorkOrderCreationSettings(state, order.OrderTypeId ?? ''),
  );
  // The initializer runs on the first render only, so the values that isDirty is measured against
  // stay those of the opening.
  const [start] = useState(() => ({ extensions: getStartValues(shown, order) }));
  const { control, formState, handleSubmit, watch } = useForm({ mode: 'all', defaultValues: start });
  // The form state only tracks what is read while rendering. So dirtyFields has to be read here,
  // although just the submit needs it.
  const { dirtyFields, isDirty, isSubmitting } = formState;
  const save = useSaving(isDirty);

  // Watching all values redraws the screen with each change, which keeps isMissing and the save
  // button up to date.
  const values = watch('extensions');
  const fields = shown.map(definition => {
    const { ExtensionFieldId: id = '', Property } = definition;
    const isEditable = settings?.[id]?.IsEditable === true;
    // A field that the user can't fill in must not bar saving for ever.
    const isMandatory =
      isEditable && canBeFilled(definition) && creation?.ExtensionField?.[id]?.IsMandatory === true;
    // The length fits both shapes of a value: '' and [] are missing, 'x' and ['x'] are not.
    const isMissing = isMandatory && !values[Property as ExtensionFieldIdEnum]?.length;
    return { ...getExtensionFieldPayload(definition), isEditable, isMandatory, isMissing };
  });

  const submit = handleSubmit(({ extensions }) => {
    // The other fields keep their values, whatever the office has made of them meanwhile.
    const changed = Object.entries(extensions).filter(([field]) => field in (dirtyFields.extensions ?? {}));
    // If two fields are shown and one was edited, the call gets an object with that one key.
    return save(store.dispatch.orders.editOrderExtensionFields(Object.fromEntries(changed)));
  });
  return (
    <FormFrame
      title={t('screens:OrderDetails.card.header')}
      icon="note-alt"
      isSaving={isSubmitting}
      isSaveDisabled={!isDirty || fields.some(({ isMissing }) => isMissing)}
      save={submit}
    >
      {fields.map(({ key, isEditable, isMandatory, isMissing, ...field }) => (
        <ExtensionFieldInput
          key={key}
          {...field}
          control={control as AnyControl}
          required={isMandatory}
          disabled={!isEditable}
          error={isMissing ? { message: t('commons:forms.typeError.required') } : undefined}
        />
      ))}
    </FormFrame>
  );
}

/** Orders hold a list for each field. The inputs need one only where several values can be chosen. */
const getStartValues = (definitions: RecordOf<'ExtensionField'>[], order: RecordOf<'WorkOrder'>): Values =>
  Object.fromEntries(
    definitions.map(({ Property, Type }) => {
      // A text field held as ['Ring twice'] starts as 'Ring twice', and one held as [] or not at
      // all starts as ''. A multiple selection keeps its list, even an empty one.
      const held = order[Property as ExtensionFieldIdEnum] ?? [];
      return [Property, Type === ExtensionFieldType.MULTI_SELECTION ? held : (held[0] ?? '')];
    }),
  );
