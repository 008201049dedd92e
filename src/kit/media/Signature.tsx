/*
 * Shows the signature of a form field in a frame and, on a press, opens a sheet with a pad to draw
 * a new one. The stored value goes down to the pad, strokes stay in the canvas until they are
 * submitted, and then a data address or "" goes up through `onChange`. The outer component owns
 * the refs of both sheet and canvas, because the pad's cancel button and the dismissal of the
 * sheet itself must ask about the same strokes.
 */
import { type RefObject, useRef, useState } from 'react';
import { Image, View } from 'react-native';
import { stripBase64 } from '~/core/helpers/files';
import { report } from '~/core/report';
import { DrawingCanvas, type DrawingHandle } from '~/device/drawing/DrawingCanvas';
import { lightGround } from '~/device/drawing/drawing';
import { withField } from '~/headless/forms/ControlledField';
import { useTranslations } from '../config';
import { ActionSheet, type ActionSheetHandle } from '../display/ActionSheet';
import { Button } from '../display/Button';
import { Caption, ErrorText } from '../inputs/Caption';
import type { MediaInputProps } from '../inputs/useBaseInput';
import { Icon } from '../primitives/Icon';
import { Pressable } from '../primitives/Pressable';
import { Text } from '../primitives/Text';
import { createStylesheet, hexToRGBA } from '../theme';
import { leaveDrawing } from './leaveDrawing';

/** The value is the signature as a data address, or "". */
interface Props extends MediaInputProps<string> {
  /**
   * Gets "" when the pad is submitted without a stroke. It isn't called when the pad is submitted
   * while the stored signature still shows.
   */
  onChange?: (signature: string) => void;
}

/**
 * The hint and the line on the pad are placed from half of this, 100, so they move along when it
 * changes.
 */
const CANVAS_HEIGHT = 200;

/**
 * Completes bare base64, so 'AAAA' becomes 'data:image/jpg;base64,AAAA'. An empty text stays empty
 * and doesn't turn into a prefix without a picture, and a text that has 'data:image' in it comes
 * back unchanged.
 */
export const getSource = (text: string) =>
  !text || text.includes('data:image') ? text : `data:image/jpg;base64,${text}`;

/** Shows a signature, and opens a sheet to sign in. */
export const Signature = withField((props: Props) => {
  const { label, required, error, disabled = false, style, value, onChange, onBlur } = props;
  const texts = useTranslations().signature;
  const sheet = useRef<ActionSheetHandle>(null);
  const canvas = useRef<DrawingHandle>(null);
  const hide = () => sheet.current?.hide();
  // Reads the ref at the moment of leaving, not while rendering. It is null while the stored
  // signature shows instead of the canvas, and `leaveDrawing` then closes without a question.
  const leave = () => leaveDrawing(canvas.current, hide);
  // Other inputs of the same form field may have left a list.
  const signature = typeof value === 'string' ? value : '';
  return (
    <View style={style}>
      <Caption label={label} required={required} />
      <Pressable
        ref={props.ref}
        aria-invalid={Boolean(error)}
        aria-label={[label, texts.addSignLabel].filter(Boolean).join(' ')}
        onPress={() => sheet.current?.show()}
        style={[styles.frame, !signature && styles.empty, !!error && styles.wrong]}
      >
        {signature ? (
          <Image source={{ uri: signature }} resizeMode="contain" style={styles.small} />
        ) : (
          <>
            <Icon name="pencil" size={24} style={styles.pencil} />
            <Text typography="caption">{texts.addSignLabel}</Text>
          </>
        )}
      </Pressable>
      <ErrorText error={error} />
      <ActionSheet ref={sheet} onClose={onBlur} onDismiss={leave}>
        <Pad
          canvas={canvas}
          disabled={disabled}
          onChange={onChange}
          hide={hide}
          leave={leave}
          value={signature}
        />
      </ActionSheet>
    </View>
  );
});

interface PadProps extends Pick<Props, 'disabled' | 'onChange'> {
  value: string;
  /**
   * Set by the `DrawingCanvas` below, but owned by the parent, whose `leave` looks at the same
   * strokes.
   */
  canvas: RefObject<DrawingHandle | null>;
  hide: () => void;
  /** Asks before strokes are lost. */
  leave: () => void;
}

/** Exists only while the sheet is open, so each opening starts with the present signature. */
function Pad({ value, canvas, disabled, onChange, hide, leave }: PadProps) {
  const texts = useTranslations().signature;
  // Holds the stored signature or, once cleared, "". Strokes never get here: they live in the
  // canvas, which takes the place of the picture as soon as this is empty.
  const [picture, setPicture] = useState(value);

  // Changes the pad alone; the form keeps its value until `submit`. If the stored signature shows,
  // emptying `picture` brings up a fresh canvas. If the canvas is there already, `picture` is ""
  // anyway and the call on the canvas wipes the strokes.
  function clear() {
    setPicture('');
    canvas.current?.clear();
  }
  function submit() {
    // While the stored signature shows there is no canvas, and nothing has changed.
    if (canvas.current) {
      // "" is a proper result that empties the field, so failure is told by `undefined` and not by
      // a falsy value. A failure returns before `hide`, and the strokes stay on the pad for
      // another try.
      const signature = readSignature(canvas.current);
      if (signature === undefined) return report('error', 'screens:Error.description');
      onChange?.(signature);
    }
    // Not `leave`, which would ask whether the strokes just handed over may be lost.
    hide();
  }
  return (
    <>
      <View style={styles.buttons}>
        <Button color="grey600" onPress={leave}>
          {texts.cancelButton}
        </Button>
        {!disabled && (
          <>
            <Button color="error" onPress={clear}>
              {texts.clearButton}
            </Button>
            <Button onPress={submit}>{texts.submitButton}</Button>
          </>
        )}
      </View>
      <View style={[styles.frame, !picture && styles.empty, lightGround]}>
        {picture ? (
          <Image source={{ uri: picture }} resizeMode="contain" style={styles.canvas} />
        ) : (
          <View style={styles.canvas}>
            <Text typography="body2" style={styles.hint}>
              {texts.signLabel}
            </Text>
            <View style={styles.line} />
            <DrawingCanvas ref={canvas} disabled={disabled} label={texts.signLabel} />
          </View>
        )}
      </View>
    </>
  );
}

/** The strokes as a JPEG file, or "" without any. Undefined if the browser could not write them. */
function readSignature(canvas: DrawingHandle) {
  // Without this, a pad that was cleared and submitted would store a picture of an empty sheet.
  if (!canvas.getStrokes().length) return '';
  // The prefix is taken off and put on again, so that new signatures start like those that
  // `getSource` completes: 'data:image/jpeg;base64,AAAA' is stored as
  // 'data:image/jpg;base64,AAAA'.
  const drawn = canvas.toPicture('image/jpeg');
  return drawn && getSource(stripBase64(drawn));
}

const styles = createStylesheet(({ colors, spacing }) => ({
  frame: {
    alignItems: 'center',
    overflow: 'hidden',
    borderWidth: 1,
    borderStyle: 'dashed',
    borderRadius: 4,
    borderColor: colors.grey300,
  },
  empty: { paddingVertical: spacing.xl, backgroundColor: colors.grey50 },
  wrong: { borderColor: colors.error },
  small: { width: '100%', height: 100 },
  pencil: { color: hexToRGBA('black', 54) },
  buttons: { flexDirection: 'row', justifyContent: 'space-between', marginBottom: spacing.m },
  canvas: { width: '100%', height: CANVAS_HEIGHT },
  hint: { position: 'absolute', top: CANVAS_HEIGHT / 2, left: '43%', color: hexToRGBA('black', 60) },
  line: {
    position: 'absolute',
    top: CANVAS_HEIGHT / 2 + spacing.xxl,
    left: 8,
    right: 8,
    height: 1,
    backgroundColor: hexToRGBA('black', 20),
  },
}));
