/*
 * Shows an asset's description in a form with one text area, and passes the edited text on as an
 * update of the asset. A locked asset, or a setting that forbids editing, turns the same form into
 * a mere display: the input is disabled and the frame gets no function to save.
 */
import { FormFrame, FormInputs, useForm, useSaving } from '~/components/form';
import { store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectChangedAsset } from '~/models/assets/pendingChanges';
import { isOn } from '~/models/settings/workOrderSettings';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';

const { Form, TextArea } = FormInputs;

export function AssetDescriptionScreen() {
  const { t } = useTranslation();
  const params = useRouteParams(ERoute.ASSET_DESCRIPTION);
  const { assetId, isAssetBrowser = false, isLocked = false, isModal } = params;
  // This reads the store without subscribing to it, so a change there doesn't by itself render the
  // screen again.
  const state = store.getState();
  const isReadOnly = isLocked || !isOn(state, 'Asset.Description.IsEditable', '', isAssetBrowser);
  // An asset without a description begins with an empty text, so the field has a defined value
  // from the start.
  const { control, formState, handleSubmit } = useForm({
    defaultValues: { description: selectChangedAsset(state, assetId).Description ?? '' },
  });
  const save = useSaving(formState.isDirty);
  const submit = handleSubmit(({ description }) =>
    save(
      store.dispatch.assetUpdate.updateAsset({
        assetId,
        isAssetBrowser,
        UpdatedFields: [{ Key: 'Description', Value: description }],
      }),
      'screens:AssetDescription.updated',
    ),
  );
  return (
    <FormFrame
      title={t('screens:Assets.description.title')}
      icon="sort"
      isModal={isModal}
      isSaving={formState.isSubmitting}
      save={isReadOnly ? undefined : submit}
    >
      <Form control={control} name="description">
        <TextArea label={t('commons:description')} disabled={isReadOnly} />
      </Form>
    </FormFrame>
  );
}
