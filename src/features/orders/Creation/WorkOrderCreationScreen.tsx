/*
 * Draws the form for a new order and turns a valid submission into an order. Values, rules and
 * settings come from the form hook, while the pictures live in the store under NEW_ORDER and are
 * therefore checked and compared here. On submit, the values are reduced to the shown ones,
 * matched against the checklist rules and handed to the store together with the pictures.
 */
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { KeyboardAwareScrollView } from '~/components';
import { ActionFooter } from '~/components/ActionFooter';
import { ImagesCard } from '~/components/cards/ImagesCard';
import { FormInputs, useSaving } from '~/components/form';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectAttachments } from '~/models/attachments/attachments';
import { fieldEditable, getSettingField, hasField } from '~/models/tickets/ticketSettings';
import { useCloseAbove } from '~/routing/useCloseAbove';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { CreationFields } from './CreationFields';
import { getChecklistRules } from './checklistRules';
import { getShownValues, NEW_ORDER } from './creationValues';
import { useCreationForm } from './useCreationForm';

const { AssetPicker, Form } = FormInputs;

/** The form for a new order, for one that follows the open order, or for one that the cloud has refused. */
export function WorkOrderCreationScreen() {
  const { t } = useTranslation();
  const { goBack } = useNavigation();
  const { isFollowUp = false, refused } = useRouteParams(ERoute.WORK_ORDER_CREATION);
  const form = useCreationForm(isFollowUp, refused);
  const { control, formState, handleSubmit, settings, start } = form;
  const images = useSelector((state: RootState) => selectAttachments(state, NEW_ORDER));
  // Pictures aren't among the form's values, so its schema can't require them. This flag does it
  // instead: it stops the submission and marks the card until the first picture is there.
  const areImagesMissing = !!getSettingField('IMAGES', settings).IsMandatory && !images.length;
  const closeAbove = useCloseAbove();
  // A refused order brings its pictures along, and they don't count as edits. For other orders the
  // list is empty, so the first picture already counts as one.
  const entered = refused?.images.map(({ DocumentId }) => DocumentId) ?? [];
  // The length shows a removal or an addition, the ids an exchange: with a and b entered, a alone
  // differs in length, and a with c differs in c.
  const areImagesEdited =
    images.length !== entered.length || images.some(({ key }) => !entered.includes(key));
  const save = useSaving(formState.isDirty || areImagesEdited);

  const submit = handleSubmit(async values => {
    // The schema has already passed here. A picture field that is mandatory but hidden must not
    // block the order, since the user would have no card to add a picture to.
    if (hasField('IMAGES', settings) && areImagesMissing) return;
    await save(create(getShownValues(values, start, settings)));
  });
  // The rules are matched against the reduced values, so a condition on a hidden priority sees an
  // empty text and not what was entered under another order type.
  async function create(shown: ReturnType<typeof getShownValues>) {
    await store.dispatch.orders.createWorkOrder({
      ...shown,
      ...getChecklistRules(settings?.CheckListRules ?? [], shown),
      images: hasField('IMAGES', settings) ? images : [],
      isFollowUp,
      refused,
    });
    // This waits for the order: if creating it fails, the pictures stay staged and the form stays
    // open for another try.
    await store.dispatch.attachments.clearCacheAttachment('WorkOrder');
    closeAbove();
  }

  // One rule serves both the asset and the location, as the form accepts either. Visibility can be
  // fixed, because the picker is only drawn where the settings show the field.
  const asset = { isVisible: true, isEditable: fieldEditable('ASSET', settings) };
  return (
    <View style={styles.screen}>
      <KeyboardAwareScrollView>
        <View style={styles.cards}>
          <CreationFields form={form} isFollowUp={isFollowUp} />
          {hasField('IMAGES', settings) && (
            <ImagesCard
              isStaged
              objectId={NEW_ORDER}
              objectType="WorkOrder"
              isLocked={false}
              isMandatory={areImagesMissing}
            />
          )}
          {hasField('ASSET', settings) && (
            <Form control={control} name="asset">
              <AssetPicker validationRules={{ asset, assetLocation: asset }} />
            </Form>
          )}
        </View>
      </KeyboardAwareScrollView>
      <ActionFooter
        onCancel={() => {
          // On a tablet the pictures may be open beside the form.
          closeAbove();
          goBack();
        }}
        onSubmit={submit}
        submitLabel={t('commons:create')}
        loading={formState.isSubmitting}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  cards: { gap: 8, padding: 8 },
});
