/*
 * Lets the user edit an asset's status and its extension fields, and sends what has changed as one
 * update. The asset and its extension fields are read once when the screen opens, and submit
 * compares the form with them. The labels, the other details and the list of statuses may still
 * change while the form is open. Of the details only the status is an input of the form; the
 * others are shown as disabled texts.
 */
import { useState } from 'react';
import { useSelector } from 'react-redux';
import {
  ExtensionFieldInput,
  FormFrame,
  FormInputs,
  getExtensionFieldPayload,
  useForm,
  useSaving,
} from '~/components/form';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { getUpdatedAssetExtensionFields } from '~/models/assets/extensionFieldValues';
import { selectChangedAsset } from '~/models/assets/pendingChanges';
import { selectStatusSet } from '~/models/types/statusSet';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { useDetailFields } from '../useAssetFields';
import { selectEditableExtensionFields } from './extensionFields';

const { Form, Picker, TextInput } = FormInputs;

/** The form for an asset's status and the fields that the customer has defined. */
export function AssetDetailsEditScreen() {
  const { t } = useTranslation('screens');
  const { assetId, isAssetBrowser = false, isModal } = useRouteParams(ERoute.ASSET_DETAILS);
  // Called on each render, unlike the state below. So a label or the right to edit can change
  // while the form keeps its values.
  const fields = useDetailFields(assetId);
  // A sync must not change what the form began with.
  const [{ asset, extensionFields }] = useState(() => {
    // Both parts come from the same state, so the fields fit the asset.
    const state = store.getState();
    return {
      asset: selectChangedAsset(state, assetId),
      extensionFields: selectEditableExtensionFields(state, assetId),
    };
  });
  // The set is the one that the asset had when the screen opened, but its statuses come from the
  // present store. If they arrive later, the picker still gets them.
  const statuses = useSelector((state: RootState) => selectStatusSet(state, asset.StatusSetId));
  // The extension fields become an object with their ids as names: a field "X" with the value "5"
  // begins as { X: "5" }.
  const { control, formState, handleSubmit } = useForm({
    defaultValues: {
      AssetStatusId: asset.AssetStatusId ?? '',
      extensions: Object.fromEntries(
        extensionFields.map(({ ExtensionFieldId, value }) => [ExtensionFieldId, value]),
      ),
    },
  });
  const save = useSaving(formState.isDirty);
  const submit = handleSubmit(({ AssetStatusId, extensions }) => {
    // Needs the fields as they were at the start next to the form's values, since only both
    // together show what the user has changed.
    const changed = getUpdatedAssetExtensionFields({
      updatedExtensionFieldMap: extensions,
      extensionFieldsList: extensionFields,
    });
    // An old status would undo the one that a colleague sets at the same time.
    const isNew = AssetStatusId !== (asset.AssetStatusId ?? '');
    // An asset without a status counts as one with an empty text, here as in the default values.
    // So leaving the picker empty adds no entry, and going from none to "A" adds one.
    const status = isNew ? [{ Key: 'AssetStatusId', Value: AssetStatusId }] : [];
    // The dispatch is an argument, so the update begins before `save` runs.
    return save(
      store.dispatch.assetUpdate.updateAsset({
        assetId,
        isAssetBrowser,
        UpdatedFields: [...status, ...changed],
      }),
      'screens:AssetDetails.updated',
    );
  });
  return (
    <FormFrame
      title={t('Assets.details')}
      icon="alert-circle"
      isModal={isModal}
      isSaving={formState.isSubmitting}
      save={submit}
    >
      {fields.map(({ key, label, value, isEditable }) =>
        key === 'Asset.AssetStatusId' ? (
          <Form key={key} control={control} name="AssetStatusId">
            <Picker
              label={label}
              values={statuses}
              disabled={!isEditable}
              disableDropdown={!statuses.length}
              enableNoValuesLabel
            />
          </Form>
        ) : (
          <TextInput key={key} label={label} value={value} disabled />
        ),
      )}
      {extensionFields.map(({ definition, isEditable, isMandatory }) => {
        // React wants a key to be passed by itself, not within spread props, so it is taken out of
        // them here.
        const { key, ...input } = getExtensionFieldPayload(definition);
        return (
          <ExtensionFieldInput
            key={key}
            {...input}
            control={control}
            required={isMandatory}
            disabled={!isEditable}
          />
        );
      })}
    </FormFrame>
  );
}
