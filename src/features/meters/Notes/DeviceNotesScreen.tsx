/*
 * Lists the notes about the order's devices and, unless the screen is locked, lets the user add,
 * edit and delete them. The form for a new note stands at the top, and a card turns into the same
 * form while its note is edited. Each form tells the screen when it begins or ceases to have
 * unsaved input. The screen adds this up, so that it knows whether leaving would lose something.
 */
import { useCallback, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Button, Card, KeyboardAwareScrollView, Row, SplitButton, Text } from '~/components';
import { FormInputs, schemaBuilder, useForm, useUnsavedInput } from '~/components/form';
import { ask } from '~/core/questions';
import { report } from '~/core/report';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectHintsType, selectHintsTypes } from '~/models/types/hintsTypes';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { addNote, type DeviceNote, editNote, removeNote, selectDeviceNotes } from './notes';

const { Form, Picker, TextArea } = FormInputs;
const { object, string } = schemaBuilder;

/** The notes about the devices of the order, such as where they are hidden. */
export function DeviceNotesScreen() {
  const { isLocked = false } = useRouteParams(ERoute.DEVICE_NOTES);
  const notes = useSelector(selectDeviceNotes);
  // Several notes can be edited at a time. Leaving them is one question.
  const [editedForms, setEditedForms] = useState(0);
  useUnsavedInput(editedForms > 0);
  // Adding to the latest count lets several forms report at once without losing one. The function
  // also has to stay the same between renders: NoteForm's effect depends on it, and would
  // otherwise take back and repeat its report whenever the screen renders.
  const countEdited = useCallback((change: number) => setEditedForms(count => count + change), []);
  return (
    <KeyboardAwareScrollView contentContainerStyle={styles.screen}>
      {!isLocked && <NoteForm countEdited={countEdited} />}
      {notes.map(note => (
        <NoteCard
          key={`${note.assetId} ${note.HintId}`}
          note={note}
          isLocked={isLocked}
          countEdited={countEdited}
        />
      ))}
    </KeyboardAwareScrollView>
  );
}

interface NoteCardProps extends Pick<NoteFormProps, 'countEdited'> {
  note: DeviceNote;
  isLocked: boolean;
}

function NoteCard({ note, isLocked, countEdited }: NoteCardProps) {
  const { t } = useTranslation('commons');
  const [isEdited, setEdited] = useState(false);
  const type = useSelector((state: RootState) => selectHintsType(state, note.Type ?? ''));
  // The form takes the place of the whole card, so closing it unmounts it and drops whatever was
  // typed.
  if (isEdited) return <NoteForm note={note} countEdited={countEdited} onClose={() => setEdited(false)} />;

  async function remove() {
    const yes = { text: t('delete'), color: 'error' };
    if (!(await ask(t('deletion.title'), t('deletion.subtitle'), yes))) return;
    // A removal that fails and one that returns false end alike: no success is reported.
    const isRemoved = await removeNote(note).catch(() => false);
    if (isRemoved) report('info', 'screens:DeviceNotes.deletionSuccess');
  }
  return (
    <Card dir="row">
      <View style={styles.texts}>
        <Text type="caption" color="grey700" numberOfLines={1}>
          {type?.Text}
        </Text>
        <Text type="body2">{note.Text}</Text>
      </View>
      {!isLocked && (
        <SplitButton
          options={[
            { label: t('edit'), onPress: () => setEdited(true) },
            { label: t('delete'), onPress: remove },
          ]}
        />
      )}
    </Card>
  );
}

interface NoteFormProps {
  note?: DeviceNote;
  /** Called with 1 when the form begins to have unsaved input, and with -1 when it has none any more. */
  countEdited: (change: 1 | -1) => void;
  /**
   * Given only for a note from the list. Without it there is no cancel button, and the form stays
   * for the next new note.
   */
  onClose?: () => void;
}

/** The form for a new note, or for one of those in the list. */
function NoteForm({ note, countEdited, onClose }: NoteFormProps) {
  const { t } = useTranslation('commons');
  const types = useSelector(selectHintsTypes);
  // The text is trimmed before the check, so spaces alone count as empty. `reset` returns to these
  // default values.
  const { control, formState, handleSubmit, reset } = useForm({
    schema: object({ text: string().trim().required().label(t('comment')) }),
    defaultValues: { type: note?.Type ?? '', text: note?.Text ?? '' },
  });
  const { isDirty } = formState;
  // The cleanup takes the 1 back both when the input is as before and when the form is unmounted
  // with unsaved text. With two edited forms the count is 2, and cancelling one leaves 1, so the
  // screen still knows about the other.
  useEffect(() => {
    if (!isDirty) return;
    countEdited(1);
    return () => countEdited(-1);
  }, [isDirty, countEdited]);

  const save = handleSubmit(async ({ type: Type, text: Text }) => {
    try {
      // The spread keeps the ids of the note and replaces only its type and text. If `editNote`
      // returns false, the form closes without a message, while an error skips the closing and
      // leaves the form open.
      if (note) {
        if (await editNote({ ...note, Type, Text })) report('info', 'screens:DeviceNotes.updateSuccess');
        return onClose?.();
      }
      await addNote({ Type, Text });
      report('info', 'screens:DeviceNotes.creationSuccess');
      // Comes after the write, so a failed one keeps the text. It also ends the unsaved state,
      // which lowers the screen's count.
      reset();
    } catch {
      // The user has been told, and the text stays.
    }
  });
  return (
    <Card dir="column">
      <View style={styles.fields}>
        <Form control={control} name="type">
          <Picker label={t('type')} values={types.map(({ label, ...type }) => ({ ...type, title: label }))} />
        </Form>
        <Form control={control} name="text">
          <TextArea label={t('comment')} required />
        </Form>
        <Row justify="flex-end" style={styles.buttons}>
          {onClose && <Button type="outlined" label={t('cancel')} onPress={onClose} />}
          <Button type="outlined" label={t('save')} loading={formState.isSubmitting} onPress={save} />
        </Row>
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  screen: { gap: 8, padding: 10, paddingBottom: 40 },
  texts: { flex: 1, gap: 4 },
  fields: { gap: 20, paddingTop: 8 },
  buttons: { gap: 12 },
});
