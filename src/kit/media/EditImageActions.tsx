/*
 * Lays out the toolbar for drawing: undo and redo, a brush box with stroke width and colour, and
 * delete. Undo and redo act directly on the canvas through `canvasRef`, while the pen's width and
 * colour belong to the parent and come back as properties. Delete is left to the parent as well.
 */
import type { RefObject } from 'react';
import { View } from 'react-native';
import type { DrawingHandle, Stroke } from '~/device/drawing/DrawingCanvas';
import { Slider } from '~/device/Slider';
import type { IconName } from '~/headless/Glyph';
import { TouchTarget } from '~/headless/TouchTarget';
import { useTranslation } from '~/i18n';
import { useTranslations } from '../config';
import { Icon } from '../primitives/Icon';
import { Pressable } from '../primitives/Pressable';
import { Text } from '../primitives/Text';
import { createStylesheet, kitTheme } from '../theme';
import { ActionButton } from './ActionButton';
import { ColorPicker } from './ColorPicker';

interface Props {
  color: string;
  setColor: (color: string) => void;
  strokeWidth: number;
  setStrokeWidth: (width: number) => void;
  /**
   * May be empty while no canvas is mounted. Undo and redo then do nothing.
   */
  canvasRef: RefObject<DrawingHandle | null>;
  /** The strokes after the last one was drawn. Redo takes them from here. */
  pathList: Stroke[];
  /**
   * Its button ignores `disabled`, so a picture that can't be drawn on can still be removed.
   */
  handleDelete: () => void;
  /** Nothing can be drawn, but the picture can be deleted. */
  disabled?: boolean;
}

/** The tools for drawing on a picture. `usePictureEditor` keeps what they need. */
export function EditImageActions({ canvasRef, pathList, handleDelete, disabled = false, ...pen }: Props) {
  const { t } = useTranslation('commons');
  const texts = useTranslations().screensImageEditor;

  // The canvas forgets a stroke on undo, but `pathList` still has it. This works only while the
  // strokes on the canvas are the first ones of `pathList`, in the same order.
  function redo() {
    // With three strokes in `pathList` and two of them undone, the canvas has one left. The count
    // 1 is then the index of the second stroke, which is the next to come back.
    const count = canvasRef.current?.getStrokes().length ?? 0;
    // When nothing was undone, the count equals the length of `pathList`, so there is no entry and
    // redo does nothing.
    const undone = pathList[count];
    if (undone) canvasRef.current?.add(undone);
  }
  return (
    <View style={styles.row}>
      <View style={styles.group}>
        <Tool icon="undo" label={texts.undo} disabled={disabled} onPress={() => canvasRef.current?.undo()} />
        <Tool icon="redo" label={texts.redo} disabled={disabled} onPress={redo} />
      </View>
      <View style={styles.rule} />
      <View style={styles.group}>
        <ActionButton icon="brush" iconColor="grey600" aria-label={texts.brushHeadline} disabled={disabled}>
          <Text typography="caption">{texts.brushHeadline}</Text>
          <Slider
            label={texts.brushHeadline}
            value={pen.strokeWidth}
            onChange={pen.setStrokeWidth}
            min={1}
            max={11}
            step={1}
            color={kitTheme.colors.primary}
          />
          <Text typography="caption">{texts.color}</Text>
          <ColorPicker selectedColor={pen.color} setColor={pen.setColor} />
        </ActionButton>
      </View>
      <View style={styles.rule} />
      <View style={styles.group}>
        <Tool icon="delete-forever" label={t('delete')} onPress={handleDelete} />
      </View>
    </View>
  );
}

interface ToolProps {
  icon: IconName;
  label: string;
  disabled?: boolean;
  onPress: () => void;
}

/**
 * `rest` carries `disabled` and `onPress` to the button. The icon has no text, so `label` is the
 * button's only name.
 */
const Tool = ({ icon, label, ...rest }: ToolProps) => (
  <Pressable {...rest} aria-label={label}>
    <TouchTarget />
    <Icon name={icon} color="grey600" />
  </Pressable>
);

const styles = createStylesheet(({ colors, spacing }) => ({
  row: { flexDirection: 'row', alignItems: 'center', minHeight: 48 },
  group: { flex: 1, flexDirection: 'row', justifyContent: 'center', gap: spacing.xxxl },
  rule: { width: 1, height: 24, marginHorizontal: spacing.m, backgroundColor: colors.grey300 },
}));
