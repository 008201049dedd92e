/*
 * Shows the pictures of a form field as tiles and changes them through sheets for the camera, the
 * library, a preview and an editor. The value is turned into a list of files, and each change
 * builds a new list from it and hands that to `onChange`, so the form stays the owner. The
 * component itself remembers the name of the pressed file, which decides whether a new picture
 * replaces a file or joins the list. A press must therefore set or clear that name before it opens
 * a sheet.
 */
import { useMemo, useRef, useState } from 'react';
import { Image, View } from 'react-native';
import { choosePictures } from '~/core/choosePictures';
import { getContentType, getFullBase64 } from '~/core/helpers/files';
import type { Picture, PictureSettings } from '~/device/pictures/preparePicture';
import { withField } from '~/headless/forms/ControlledField';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import { useTranslations } from '../config';
import type { ActionSheetHandle } from '../display/ActionSheet';
import { Caption, ErrorText } from '../inputs/Caption';
import type { MediaInputProps } from '../inputs/useBaseInput';
import { Icon } from '../primitives/Icon';
import { Pressable } from '../primitives/Pressable';
import { Text } from '../primitives/Text';
import { createStylesheet, kitTheme } from '../theme';
import { ChoiceSheet } from './ChoiceSheet';
import { ImageEditorSheet } from './ImageEditorSheet';
import { ImagePreviewSheet } from './ImagePreviewSheet';
import { cameraPermissions, libraryPermissions } from './permissions';
import {
  removeValue,
  replaceValue,
  toUploadFile,
  transformValue,
  type UploadFile,
  type UploadValue,
} from './uploadFiles';

interface Props extends MediaInputProps<UploadValue> {
  /**
   * Gets the whole new list and not just the changed file, also where there is room for one
   * picture.
   */
  onChange?: (files: UploadFile[]) => void;
  /** Otherwise there is room for one picture. */
  allowMultiple?: boolean;
  /**
   * Laid over `defaultSettings`, so { quality: 0.5 } still keeps a `maxWidth` of 600 and a
   * `maxHeight` of 800.
   */
  cameraSettings?: Partial<PictureSettings>;
  librarySettings?: Partial<PictureSettings>;
}

const defaultSettings: PictureSettings = { maxWidth: 600, maxHeight: 800, quality: 1 };

/** Attaches pictures to a form. They can be looked at, drawn on, replaced and removed. */
export const Upload = withField((props: Props) => {
  const { label, required, error, disabled = false, style, allowMultiple = false, onBlur } = props;
  const { navigate } = useNavigation();
  const texts = useTranslations().upload;
  // Texts get a new name each time they are transformed. Without the memo, any render would rename
  // them, and `selectedName` would no longer find the pressed file.
  const files = useMemo(() => transformValue(props.value), [props.value]);
  // A picture may arrive long after the camera or the library was opened, when the form has
  // rendered again. `add` reads the files and handlers of the last render from here, as those it
  // closed over could bring back an old list.
  const latest = useRef({ ...props, files });
  latest.current = { ...props, files };

  /** The name of the file that was pressed last. A new picture takes its place. */
  const [selectedName, select] = useState<string>();
  // Undefined if no file was pressed or if it has left the value since. `save` and `remove` then
  // leave the value alone.
  const selected = files.find(({ name }) => name === selectedName);
  const [addSheet, fileSheet, preview, editor] = [useSheet(), useSheet(), useSheet(), useSheet()];

  // The selected name replaces the new one, so that `replaceValue` finds the place. With files '1'
  // and '2' and '1' selected, a new picture '3' is renamed '1' and comes first; with nothing
  // selected it goes to the end as '3'. The name is the one from the render in which the camera or
  // library was opened.
  function add(picture: Picture) {
    const { files, onBlur, onChange } = latest.current;
    const file = toUploadFile(picture);
    onBlur?.();
    onChange?.(replaceValue(files, selectedName ? { ...file, name: selectedName } : file));
    select(undefined);
  }
  // Permission comes first: after a refusal this returns without hiding the sheet or leaving the
  // page.
  async function openCamera() {
    if (!(await cameraPermissions())) return;
    addSheet.hide();
    const settings = { ...defaultSettings, ...props.cameraSettings };
    navigate(ERoute.CAMERA, { mode: 'picture', onPictureTaken: add, settings });
  }
  async function openLibrary() {
    if (!(await libraryPermissions())) return;
    addSheet.hide();
    const settings = { ...defaultSettings, ...props.librarySettings };
    // If no picture comes back, `picture` is undefined and the value stays as it is.
    await choosePictures(([picture]) => picture && add(picture), { multiple: false, settings });
  }
  // The spread keeps the name, and with it the place in the list, while extension and type follow
  // the new content: a PNG that comes back as a JPEG is listed as one.
  function save(base64: string) {
    if (selected) props.onChange?.(replaceValue(files, { ...selected, ...getContentType(base64), base64 }));
  }
  // Serves the file sheet and the editor alike. `removeValue` compares objects and not names,
  // which works because `selected` is taken from this very list.
  function remove() {
    fileSheet.hide();
    if (selected) props.onChange?.(removeValue(files, selected));
    select(undefined);
    onBlur?.();
  }

  return (
    <View role="group" aria-label={label} aria-invalid={Boolean(error)} style={style}>
      <Caption label={label} required={required} />
      <View style={styles.tiles}>
        {files.map((file, index) => (
          <Pressable
            key={file.name}
            aria-label={`${label ?? texts.upload} ${index + 1}`}
            onPress={() => {
              // The name outlives the file sheet, since the preview, the editor and a replacement
              // still need it.
              select(file.name);
              fileSheet.show();
            }}
          >
            <Image source={{ uri: getFullBase64(file.base64, file.mimetype) }} style={styles.tile} />
          </Pressable>
        ))}
        {!disabled && (allowMultiple || !files.length) && (
          <Pressable
            ref={props.ref}
            onPress={() => {
              // A file that was pressed and then left with cancel is still selected. Without this
              // line the new picture would take its place instead of being added.
              select(undefined);
              addSheet.show();
            }}
            style={[styles.tile, styles.add, !!error && styles.wrong]}
          >
            <Icon name="upload-file" size={24} />
            <Text typography="caption">{texts.upload}</Text>
          </Pressable>
        )}
      </View>
      <ErrorText error={error} />

      <ChoiceSheet
        ref={addSheet.ref}
        choices={[
          kitTheme.platform.OS !== 'windows' && {
            text: texts.camera,
            icon: 'camera-outline',
            set: 'Ionicons',
            onPress: openCamera,
          },
          { text: texts.library, icon: 'image-outline', set: 'Ionicons', onPress: openLibrary },
          { text: texts.cancel, icon: 'close', set: 'Ionicons', onPress: addSheet.hide },
        ]}
      />
      <ChoiceSheet
        ref={fileSheet.ref}
        choices={[
          { text: texts.view, icon: 'file-eye-outline', onPress: () => fileSheet.openNext(preview) },
          !disabled && {
            text: texts.edit,
            icon: 'image-edit-outline',
            onPress: () => fileSheet.openNext(editor),
          },
          !disabled && {
            text: texts.reupload,
            icon: 'refresh',
            set: 'Ionicons',
            // The name stays set here, unlike after a press on the upload tile, so the next
            // picture replaces this file.
            onPress: () => fileSheet.openNext(addSheet),
          },
          !disabled && { text: texts.delete, icon: 'delete-outline', onPress: remove },
          { text: texts.cancel, icon: 'close', set: 'Ionicons', onPress: fileSheet.hide },
        ]}
      />
      <ImagePreviewSheet ref={preview.ref} image={selected} hide={preview.hide} onClose={onBlur} />
      <ImageEditorSheet
        ref={editor.ref}
        image={selected}
        onClose={onBlur}
        onSave={save}
        handleDelete={remove}
      />
    </View>
  );
});

/**
 * Wraps the ref of one sheet. The functions read it when called, so they can be handed out before
 * the sheet is mounted.
 */
function useSheet() {
  const ref = useRef<ActionSheetHandle>(null);
  const show = () => ref.current?.show();
  const hide = () => ref.current?.hide();
  // Hides this sheet before it shows the next, so that a choice leads from one to the other and
  // doesn't stack them.
  const openNext = (next: { show: () => void }) => {
    hide();
    next.show();
  };
  return { ref, show, hide, openNext };
}

const styles = createStylesheet(({ colors, spacing }) => ({
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.m },
  tile: { width: 90, height: 90, borderRadius: 4 },
  add: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.s,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderColor: colors.grey300,
    backgroundColor: colors.grey50,
  },
  wrong: { borderColor: colors.error },
}));
