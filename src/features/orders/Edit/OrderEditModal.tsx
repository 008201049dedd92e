import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import { FormInputs, useForm, useSaving } from '~/components/form';
import { RouteDialog } from '~/components/overlays/RouteDialog';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { type OrderInput, selectOrder } from '~/models/orders/orders';
import { selectIsOrderEditable } from '~/models/orders/status';
import { selectPriorities } from '~/models/types/priority';
import { useNavigation } from '~/routing/useNavigation';

const { AssetPicker, Form, Picker, TextArea } = FormInputs;

const editable = { isVisible: true, isEditable: true };

/** The form to correct the open order. The office decides whether that is still possible. */
export function OrderEditModal() {
  const { t } = useTranslation();
  const { goBack } = useNavigation();
  const { orders, status } = store.dispatch;
  const order = useSelector((state: RootState) => selectOrder(state));
  const { OrderId = '' } = order;
  const isLocked = !useSelector((state: RootState) => selectIsOrderEditable(state, OrderId));
  const priorities = useSelector((state: RootState) => selectPriorities(state));
  useEffect(() => void status.getEditStatus(OrderId), [status, OrderId]);

  const { control, formState, handleSubmit } = useForm({
    defaultValues: {
      Priority: order.PriorityId ?? '',
      Asset: { assetId: order.AssetId, locationId: order.AssetLocationId },
      Description: order.Description ?? '',
    } satisfies OrderInput,
  });
  // The form only keeps track of what has been read while it was drawn.
  const { dirtyFields, isSubmitting } = formState;
  const save = useSaving(formState.isDirty);
  const submit = handleSubmit(values => {
    // What the user hasn't touched keeps its value, whatever the office has made of it meanwhile.
    const touched = Object.entries(values).filter(([name]) => name in dirtyFields);
    return save(touched.length ? orders.editOrder(Object.fromEntries(touched)) : Promise.resolve());
  });
  return (
    <RouteDialog
      title={t('screens:CreateWorkOrderModal.title')}
      icon="pencil"
      isLocked={isLocked}
      isSaving={isSubmitting}
      onCancel={goBack}
      onSave={submit}
    >
      <Form control={control} name="Priority">
        <Picker label={t('commons:priority')} values={priorities} disabled={isLocked} />
      </Form>
      <Form control={control} name="Asset" style={styles.card}>
        <AssetPicker validationRules={{ asset: editable, assetLocation: editable }} disabled={isLocked} />
      </Form>
      <Form control={control} name="Description">
        <TextArea label={t('screens:CreateWorkOrderModal.description')} disabled={isLocked} />
      </Form>
    </RouteDialog>
  );
}

/** The asset stands on a card. Without its edge, it lines up with the fields. */
const styles = StyleSheet.create({ card: { marginHorizontal: -10 } });
