/*
 * Edits one note of either kind, with everything that differs between the kinds taken from the
 * object that `getNoteKind` returns. The route gives the kind and perhaps an id: with an id the
 * stored note fills the form, without one it starts empty. Saving and removing both pass the
 * kind's promise to `save` from `useSaving`. While the screen is mounted, its note is the selected
 * one in the store.
 */
import { useEffect, useLayoutEffect } from 'react';
import { useSelector } from 'react-redux';
import { FormFrame, FormInputs, schemaBuilder, useForm, useFormDraft, useSaving } from '~/components/form';
import { getTranslationByDescription } from '~/core/labels';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { getNoteKind, type NoteInput } from './kinds';

const { Form, Picker, TextArea } = FormInputs;
const { object, string } = schemaBuilder;

/** The form for a comment or a follow-up task. On tablets it is a dialog. */
export function NoteFormScreen() {
  const { t } = useTranslation();
  const { kind: kindName, id, isLocked, isModal = false } = useRouteParams(ERoute.CONTENT_FORM);
  const kind = getNoteKind(kindName);
  const { setSelected } = kind;
  const navigation = useNavigation();
  // For a new note the id is undefined and matches nothing, so the defaults below apply.
  const note = useSelector(kind.select).find(other => other.id === id);
  const types = useSelector(kind.selectTypes) ?? [];
  const labels = useSelector(kind.selectLabels);
  const title = t(id ? kind.texts.edit : kind.texts.create);
  // A layout effect sets the title before the screen is painted, so no other title flashes up.
  useLayoutEffect(() => {
    navigation.setOptions({ title, modalTitle: title, modalTitleIcon: kind.icon, modalTitleIconSize: 18 });
  }, [navigation, title, kind]);
  // The list highlights the selected note. The cleanup takes the mark away when the form closes or
  // turns to another id.
  useEffect(() => {
    setSelected(id ?? '');
    return () => setSelected('');
  }, [id, setSelected]);

  // The text is trimmed before the required rule sees it, so blanks alone don't pass. The type
  // starts as the note's own, else the first on offer, else empty.
  const form = useForm({
    schema: object({ text: string().trim().required().label(t(kind.texts.text)) }),
    defaultValues: { type: note?.type ?? types[0]?.value ?? '', text: note?.text ?? '' } satisfies NoteInput,
  });
  const { control, formState, handleSubmit } = form;
  const orderId = useSelector(({ orders }: RootState) => orders.selectedId);
  // The key keeps drafts apart by kind, order and note. A new note has an empty last part, as in
  // 'comment O '. A locked form passes no key.
  useFormDraft(isLocked ? undefined : [kindName, orderId, id].join(' '), form);
  const save = useSaving(formState.isDirty);
  // Returning the promise keeps `isSubmitting` true until the saving has settled.
  const submit = handleSubmit(values => save(kind.save({ id, ...values })));
  const remove = id && !isLocked ? () => save(kind.remove(id)) : undefined;

  /** A type that the settings no longer offer stays with its note. */
  const held = note?.type && !types.some(({ value }) => value === note.type) ? [note.type] : [];
  // Without the held type the picker would have no entry for the note's current value. Its title
  // falls back to the id if no translation is found.
  const offered = [
    ...types,
    ...held.map(type => ({
      key: type,
      value: type,
      title: getTranslationByDescription(labels[type]?.Descriptions) || type,
    })),
  ];
  return (
    <FormFrame
      isModal={isModal}
      isSaving={formState.isSubmitting}
      isSaveDisabled={isLocked}
      save={submit}
      remove={remove}
    >
      <Form control={control} name="type">
        <Picker label={t(kind.texts.type)} values={offered} disabled={isLocked} />
      </Form>
      <Form control={control} name="text">
        <TextArea label={t(kind.texts.text)} showCount disabled={isLocked} />
      </Form>
    </FormFrame>
  );
}
