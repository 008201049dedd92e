/*
 * Turns an assignment down with a written reason. The form checks the comment against the schema,
 * and a valid one becomes a reason record that goes out together with the new status in one
 * dispatch. Then the dialog closes and the orders are synced. If the reason or the status change
 * fails, the dialog stays open with what was typed.
 */
import { Pressable, StyleSheet, View } from 'react-native';
import { logFailure } from '~/core/log';
import { orReport } from '~/core/report';
import { store } from '~/core/store';
import { ESync } from '~/core/sync';
import { dialogMessage } from '~/headless/overlays/dialogMessage';
import { TouchTarget } from '~/headless/TouchTarget';
import { getGlobalT, useTranslation } from '~/i18n';
import { toRejectionReason } from '~/models/orders/comments';
import { syncWork } from '~/models/orders/syncWork';
import { MobileStatuses } from '~/schema';
import { FormInputs, schemaBuilder, useForm } from '../form';
import { Icon } from '../Icon';
import { AlertDialog } from '../overlays/AlertDialog';
import { Row } from '../Stack';
import { Text } from '../Text';

/**
 * The message is a function, so that it is looked up when the check needs it and not once while
 * the module loads. It thus follows the language in use at that time.
 */
const schema = schemaBuilder.object({
  comment: schemaBuilder
    .string()
    .trim()
    .required(() => getGlobalT()('screens:OrderDetails.reject.fieldErrors.comment')),
});

/** Asks for the reason with which the user rejects an order. */
export function RejectDialog({ assignmentId, onClose }: { assignmentId: string; onClose: () => void }) {
  const { t } = useTranslation('screens:OrderDetails.reject');
  const { control, handleSubmit, formState } = useForm({ defaultValues: { comment: '' }, schema });

  // The callback returns a promise, so `formState.isSubmitting` stays true until the status change
  // is through, and the reject button shows that it is loading.
  const reject = handleSubmit(async ({ comment }) => {
    try {
      // The reason has to exist before the status change, which carries it in `more`. If this step
      // throws, `changeStatus` is not reached and the assignment keeps its status.
      const reason = await orReport(toRejectionReason(comment, assignmentId));
      const { changeStatus } = store.dispatch.status;
      await changeStatus({ status: MobileStatuses.REJECTED, id: assignmentId, more: [reason] });
      onClose();
      // The cloud takes the order back, and its card goes.
      syncWork(ESync.ORDER);
    } catch (failure) {
      // The user has heard of it, and the text is still there for the next try.
      logFailure('Cannot reject the order: ', failure);
    }
  });

  // `isVisible` is constant, so the dialog is open for as long as it is mounted. The parent has to
  // unmount it in `onClose`, which the cancel button, the close icon and a successful rejection
  // share.
  return (
    <AlertDialog
      isVisible
      showCancel={false}
      onCancel={onClose}
      actions={[
        { label: t('commons:cancel'), background: 'grey300', color: 'black', onPress: onClose },
        {
          label: t('commons:reject'),
          background: 'red500',
          color: 'white',
          loading: formState.isSubmitting,
          onPress: reject,
        },
      ]}
    >
      <Row align="flex-start" justify="space-between">
        <View style={styles.titles}>
          <Text type="h3" role="heading">
            {t('title')}
          </Text>
          <Text {...dialogMessage} type="body2" color="grey500">
            {t('description')}
          </Text>
        </View>
        <Pressable role="button" aria-label={t('commons:close')} onPress={onClose}>
          <TouchTarget />
          <Icon name="close" size={24} />
        </Pressable>
      </Row>
      <FormInputs.Form control={control} name="comment" style={styles.comment}>
        <FormInputs.TextArea label={t('label')} placeholder={t('placeholder')} required />
      </FormInputs.Form>
    </AlertDialog>
  );
}

const styles = StyleSheet.create({ titles: { flex: 1 }, comment: { marginTop: 20 } });
