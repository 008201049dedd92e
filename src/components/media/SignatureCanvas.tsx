import { type Ref, useImperativeHandle, useRef } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { DrawingCanvas, type DrawingHandle } from '~/device/drawing/DrawingCanvas';
import { lightGround } from '~/device/drawing/drawing';
import { theme } from '../theme';

export interface SignatureHandle {
  clear(): void;
  hasStrokes(): boolean;
  /**
   * The signature as a transparent PNG file, in a data address. It contains the picture under the strokes. Undefined if the
   * browser could not write it.
   */
  toPicture(): string | undefined;
}

interface SignatureCanvasProps {
  ref?: Ref<SignatureHandle>;
  /** The proportions of the area, and how wide it may get. */
  style: StyleProp<ViewStyle>;
  /** A picture under the strokes, as a data address: an earlier signature, on which the user signs on. */
  picture?: string;
  disabled?: boolean;
  /** The name for screen readers. */
  label?: string;
  /** Called after each change of the strokes. */
  onChange?: (hasStrokes: boolean) => void;
  /** Keeps the surrounding form from scrolling while the user draws. */
  setScrollEnabled?: (isEnabled: boolean) => void;
}

/** A framed area to sign in, with a line at the bottom. Turning the device keeps the signature. */
export function SignatureCanvas({ ref, style, picture, onChange, ...props }: SignatureCanvasProps) {
  const { disabled, label, setScrollEnabled } = props;
  const drawing = useRef<DrawingHandle>(null);
  const hasStrokes = () => Boolean(drawing.current?.getStrokes().length);
  useImperativeHandle(ref, () => ({
    hasStrokes,
    clear() {
      drawing.current?.clear();
      onChange?.(false);
    },
    toPicture: () => drawing.current?.toPicture('image/png', false),
  }));
  return (
    <View style={[styles.frame, style]}>
      <View style={styles.line} />
      <DrawingCanvas
        ref={drawing}
        picture={picture}
        disabled={disabled}
        label={label}
        onStart={() => setScrollEnabled?.(false)}
        onEnd={() => {
          setScrollEnabled?.(true);
          onChange?.(hasStrokes());
        }}
      />
    </View>
  );
}

const { grey500, white } = theme.colors;

const styles = StyleSheet.create({
  frame: {
    width: '100%',
    borderWidth: 1,
    borderRadius: 3,
    borderColor: grey500,
    backgroundColor: white,
    ...lightGround,
  },
  line: { position: 'absolute', right: 20, bottom: '10%', left: 20, height: 1, backgroundColor: grey500 },
});
