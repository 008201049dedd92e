/*
 * Lets the user change or delete one picture. ImageEditorScreen passes the route's pictureKey to
 * the store as the selection and renders the record that the store then selects, while Editor
 * holds the drawing, the name and a busy flag for it. Saving and deleting both go through run,
 * which admits one change at a time and gives its promise to saveAndLeave.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { useSaving } from '~/components/form';
import { getFullBase64 } from '~/core/helpers/files';
import { ask } from '~/core/questions';
import { orReport } from '~/core/report';
import { store } from '~/core/store';
import { DrawingCanvas } from '~/device/drawing/DrawingCanvas';
import { useTranslation } from '~/i18n';
import { Button, EditImageActions, Footer, TextInput, usePictureEditor } from '~/kit';
import type { CustomAttachment } from '~/models/attachments/attachmentRecords';
import { selectedAttachment } from '~/models/attachments/attachments';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';

/** One picture with its name. The user can draw on it, rename it and delete it. */
export function ImageEditorScreen() {
  const { pictureKey } = useRouteParams(ERoute.IMAGE_EDITOR);
  const picture = useSelector(selectedAttachment);
  // The cleanup runs before the effect for another key and when the screen closes, so no selection
  // outlives the editor. ImageListScreen reads selectedId to fade the other pictures.
  useEffect(() => {
    const { setSelectedId } = store.dispatch.attachments;
    setSelectedId(pictureKey);
    return () => void setSelectedId('');
  }, [pictureKey]);
  // While the next picture opens beside the list, the last one is selected for a moment.
  return picture ? <Editor key={picture.key} picture={picture} /> : null;
}

function Editor({ picture }: { picture: CustomAttachment }) {
  const { t } = useTranslation();
  const { isLocked, isStaged = false } = useRouteParams(ERoute.IMAGE_EDITOR);
  const { goBack } = useNavigation();
  const mimeType = picture.MetaInformation?.MimeType ?? '';
  // Without a MIME type it is unknown in which format to write the picture, so it can only be
  // viewed.
  const isReadOnly = isLocked || !mimeType;
  const editor = usePictureEditor(getFullBase64(picture.Data ?? '', mimeType));
  const oldName = picture.Description ?? '';
  // The initial value counts only on the first render. The key that the parent sets gives another
  // picture a new Editor and so its own name.
  const [name, setName] = useState(oldName);
  const [isBusy, setBusy] = useState(false);
  const saveAndLeave = useSaving(editor.isDrawnOn || name !== oldName);
  const { attachments } = store.dispatch;

  // Ignores a press while a change is running. The flag is reset only if saveAndLeave answers
  // false, so that the user can try again; after a success the buttons stay blocked.
  async function run(change: () => Promise<unknown>) {
    if (isBusy) return;
    setBusy(true);
    if (!(await saveAndLeave(change()))) setBusy(false);
  }
  const save = () =>
    run(async () => {
      const Data = await orReport(editor.getPicture(mimeType));
      // The result may have another format than was asked for. If an image/gif comes back as
      // 'data:image/png;base64,…', type is 'image/png' and the extension becomes 'png'. If the
      // type is the same, the old extension stays, so 'jpg' doesn't turn into 'jpeg'.
      const [, type = mimeType] = Data.match(/^data:([^;,]+)/) ?? [];
      const isSame = type === mimeType;
      return attachments.editAttachment({
        ...picture,
        isStaged,
        Description: name,
        Data,
        Extension: isSame ? picture.Extension : type.replace('image/', ''),
        MetaInformation: { ...picture.MetaInformation, MimeType: type },
      });
    });
  // Nothing happens until the user confirms. Staged pictures are removed by a different action
  // than stored ones, and neither call is told which picture is meant.
  async function remove() {
    const [title, text] = [t('screens:ImageEditor.alert.title'), t('screens:ImageEditor.alert.description')];
    if (await ask(title, text, { text: t('commons:delete'), color: 'error' }))
      await run(() => (isStaged ? attachments.removeCacheAttachment() : attachments.removeAttachment()));
  }
  return (
    <View style={styles.screen}>
      <View style={styles.header}>
        <TextInput label={t('commons:description')} value={name} onChange={setName} disabled={isReadOnly} />
        <EditImageActions
          {...editor.tools}
          disabled={editor.tools.disabled || isReadOnly}
          handleDelete={remove}
        />
      </View>
      <View style={styles.canvas}>
        <DrawingCanvas {...editor.canvas} disabled={isReadOnly} label={name} />
      </View>
      <Footer>
        <Button type="text" color="grey600" onPress={goBack}>
          {t('commons:cancel')}
        </Button>
        {!isReadOnly && (
          <Button type="contained" disabled={!name.trim() || !editor.isReady || isBusy} onPress={save}>
            {t('commons:save')}
          </Button>
        )}
      </Footer>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  header: { gap: 8, padding: 12 },
  canvas: { flex: 1 },
});
