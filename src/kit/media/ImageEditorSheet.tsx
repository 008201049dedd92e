/*
 * Opens a sheet in which a picture can be drawn on, saved or deleted. The outer component owns the
 * refs to the sheet and the canvas, and `Editor` is mounted only when there is an image.
 * Cancelling and dismissing both go through `leaveDrawing` with the current canvas, whereas saving
 * and deleting close the sheet directly.
 */
import { type Ref, type RefObject, useImperativeHandle, useRef } from 'react';
import { View } from 'react-native';
import { getFullBase64, stripBase64 } from '~/core/helpers/files';
import { report } from '~/core/report';
import { DrawingCanvas, type DrawingHandle } from '~/device/drawing/DrawingCanvas';
import { useTranslations } from '../config';
import { ActionSheet, type ActionSheetHandle } from '../display/ActionSheet';
import { Button } from '../display/Button';
import { createStylesheet } from '../theme';
import { EditImageActions } from './EditImageActions';
import { leaveDrawing } from './leaveDrawing';
import type { UploadFile } from './uploadFiles';
import { usePictureEditor } from './usePictureEditor';
import { usePreviewSize } from './usePreviewSize';

interface EditorProps {
  /**
   * The content and the type are joined to a full data URI for the canvas, and the type is used
   * again to export the drawing.
   */
  image: UploadFile;
  /** Receives the new content in base64. */
  onSave: (base64: string) => void;
  handleDelete: () => void;
}

interface Props extends Omit<EditorProps, 'image'> {
  ref?: Ref<ActionSheetHandle>;
  image?: UploadFile;
  onOpen?: () => void;
  /** Isn't called if somebody closes the sheet by a press beside it. */
  onClose?: () => void;
}

/** Lets the user draw on a picture. */
export function ImageEditorSheet({ ref, image, onOpen, onClose, ...rest }: Props) {
  const sheet = useRef<ActionSheetHandle>(null);
  // The way out for the buttons and for the parent's handle. Dismissing the sheet calls the inner
  // `hide` instead, which is why `onClose` stays silent then.
  const hide = () => {
    onClose?.();
    sheet.current?.hide();
  };
  const show = () => {
    onOpen?.();
    sheet.current?.show();
  };
  useImperativeHandle(ref, () => ({ show, hide }));
  // Kept here and not in `Editor`, because `onDismiss` of the sheet needs the canvas, too. It is
  // null while no canvas is mounted.
  const canvas = useRef<DrawingHandle>(null);
  return (
    <ActionSheet ref={sheet} onDismiss={() => leaveDrawing(canvas.current, () => sheet.current?.hide())}>
      {image && <Editor {...rest} image={image} canvas={canvas} hide={hide} />}
    </ActionSheet>
  );
}

interface OpenEditorProps extends EditorProps {
  canvas: RefObject<DrawingHandle | null>;
  hide: () => void;
}

function Editor({ image, canvas, onSave, handleDelete, hide }: OpenEditorProps) {
  const texts = useTranslations().upload;
  // `onLayout` sits on the row of buttons, and the resulting `size` is applied to the canvas below
  // it.
  const { size, onLayout } = usePreviewSize();
  const editor = usePictureEditor(getFullBase64(image.base64, image.mimetype), canvas);
  return (
    <>
      <View onLayout={onLayout} style={styles.buttons}>
        <Button color="grey600" onPress={() => leaveDrawing(canvas.current, hide)}>
          {texts.cancel}
        </Button>
        <Button
          disabled={!editor.isReady}
          onPress={() => {
            const drawn = editor.getPicture(image.mimetype);
            // Without a picture the sheet stays open and `onSave` isn't called, so the strokes
            // aren't lost and the user can try again.
            if (!drawn) return report('error', 'screens:Error.description');
            // The export has the prefix of a data URI, but `onSave` promises the bare base64.
            onSave(stripBase64(drawn));
            hide();
          }}
        >
          {texts.save}
        </Button>
      </View>
      <EditImageActions
        {...editor.tools}
        handleDelete={() => {
          // Closes without `leaveDrawing`, since the strokes go together with the picture.
          handleDelete();
          hide();
        }}
      />
      <View style={[styles.canvas, size]}>
        <DrawingCanvas {...editor.canvas} />
      </View>
    </>
  );
}

const styles = createStylesheet(() => ({
  buttons: { flexDirection: 'row', justifyContent: 'space-between' },
  canvas: { flexShrink: 1, alignSelf: 'center' },
}));
