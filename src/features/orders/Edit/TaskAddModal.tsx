/*
 * Binds three inputs by name to one form and hands the entered task to the store when the user
 * saves. Saving runs the schema first, so createTaskForOrder only gets a task with all three
 * values. While that goes on, the dialog is marked as saving; cancelling just goes back.
 */
import { FormInputs, schemaBuilder, useForm, useSaving } from '~/components/form';
import { RouteDialog } from '~/components/overlays/RouteDialog';
import { store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { useNavigation } from '~/routing/useNavigation';

const { Form, TextArea, TextInput, TimePicker } = FormInputs;
const { number, object, string } = schemaBuilder;

/** The form to add a task to the open order. */
export function TaskAddModal() {
  const { t } = useTranslation('screens:TaskAddModal');
  const { goBack } = useNavigation();
  // Titles and descriptions are trimmed before they are checked, so one of blanks only is refused
  // like an empty one. Duration starts as undefined, not 0, so that a time never chosen is
  // refused, too.
  const { control, formState, handleSubmit } = useForm({
    schema: object({
      Duration: number().required().label(t('time.placeholder')),
      Title: string().trim().required().label(t('title.placeholder')),
      Description: string().trim().required().label(t('description.placeholder')),
    }),
    defaultValues: { Duration: undefined, Title: '', Description: '' },
  });
  const save = useSaving(formState.isDirty);
  // The result of save is returned because handleSubmit waits for it: isSubmitting lasts until
  // then.
  const submit = handleSubmit(task => save(store.dispatch.tasks.createTaskForOrder(task)));
  return (
    <RouteDialog
      title={t('header')}
      icon="clipboard-text"
      isSaving={formState.isSubmitting}
      onCancel={goBack}
      onSave={submit}
    >
      <Form control={control} name="Duration">
        <TimePicker label={t('time.placeholder')} required step={5} />
      </Form>
      <Form control={control} name="Title">
        <TextInput label={t('title.placeholder')} required />
      </Form>
      <Form control={control} name="Description">
        <TextArea label={t('description.placeholder')} required />
      </Form>
    </RouteDialog>
  );
}
