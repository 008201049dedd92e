import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { getFullBase64 } from '~/core/helpers/files';
import { report } from '~/core/report';
import { useBeforePress } from '~/device/beforePress';
import { useDimensions } from '~/hooks/useDimensions';
import { useTranslation } from '~/i18n';
import { UtilsManager } from '~/platform';
import type { RecordOf } from '~/schema';
import { type FrameProps, hasError, InputFrame } from '../form/InputFrame';
import { Text } from '../Text';
import { getImageRawBySignature, type ImageRaw } from './imageRaw';
import { SignatureCanvas, type SignatureHandle } from './SignatureCanvas';

/** The height of the area, as a part of its width. */
const PROPORTION = 0.45;
/** The part of the screen's height that it may take, so that all of it fits on a phone that is held sideways. */
const MAX_HEIGHT = 0.6;

/** The signature that the user has just drawn, or one that is stored already. */
export type SignatureValue =
  ImageRaw[] | { Attachment?: Pick<RecordOf<'Attachment'>, 'Data' | 'MetaInformation'> };

interface Props
  extends Pick<FrameProps, 'label' | 'aria-label' | 'error' | 'disabled' | 'required' | 'leftAction'> {
  value?: SignatureValue | null;
  /** Receives a list with the signature after each stroke, and an empty one after a clear. */
  onChange?: (signature: ImageRaw[]) => void;
  /** Hears whether the browser could not write the last strokes, which the value then lacks. */
  onIncomplete?: (isIncomplete: boolean) => void;
  setScrollEnabled?: (isEnabled: boolean) => void;
}

function getPicture(value: Props['value']): string | undefined {
  if (Array.isArray(value)) return value[0]?.base64;
  const { Data, MetaInformation } = value?.Attachment ?? {};
  return Data && getFullBase64(Data, MetaInformation?.MimeType || 'image/png');
}

/**
 * Answers a function that gives each signature an id of its own. It asks the device ahead: "Save" can follow right after the
 * last stroke, and a signature that still waits for its id would then be missing. Between quick strokes the device may
 * not have answered yet. Then the time serves as the id.
 */
function askForIds() {
  const ids: string[] = [];
  const ask = () =>
    UtilsManager.generateUUID().then(
      id => ids.push(id),
      () => undefined,
    );
  ask();
  return () => {
    ask();
    return ids.shift() ?? String(Date.now());
  };
}

/** A field to sign in. */
export function Signature({ value, onChange, onIncomplete, setScrollEnabled, ...frame }: Props) {
  const { t } = useTranslation('commons');
  const { label, disabled = false } = frame;
  const { height: screen } = useDimensions();
  const canvas = useRef<SignatureHandle>(null);
  const [getId] = useState(askForIds);

  const picture = getPicture(value);
  /** An earlier signature, on which the user signs on. */
  const [ground, setGround] = useState(picture);
  const reported = useRef(picture);
  useEffect(() => {
    // The field itself has reported this picture, or the user is signing over an older one.
    if (picture === reported.current || (picture && canvas.current?.hasStrokes())) return;
    reported.current = picture;
    canvas.current?.clear();
    setGround(picture);
  }, [picture]);

  const [isIncomplete, setIncomplete] = useState(false);
  useLayoutEffect(() => {
    if (!isIncomplete) return;
    onIncomplete?.(true);
    return () => onIncomplete?.(false);
  }, [isIncomplete, onIncomplete]);
  // The next press may save the form, so the field tries again before that.
  useBeforePress(isIncomplete ? () => change(Boolean(canvas.current?.hasStrokes())) : undefined);

  function change(hasStrokes: boolean) {
    const drawn = hasStrokes ? canvas.current?.toPicture() : undefined;
    const isMissing = hasStrokes && !drawn;
    setIncomplete(isMissing);
    if (isMissing) report('error', 'screens:Error.description');
    if (!drawn) return;
    reported.current = drawn;
    onChange?.([getImageRawBySignature(drawn, getId())]);
  }
  function clear() {
    reported.current = undefined;
    canvas.current?.clear();
    setGround(undefined);
    onChange?.([]);
  }
  return (
    <InputFrame
      {...frame}
      rightAction={
        <Pressable role="button" disabled={disabled} onPress={clear}>
          <View style={styles.touchTarget} />
          <Text type="body2" color="grey500">
            {t('clearSignature')}
          </Text>
        </Pressable>
      }
    >
      <View role="group" aria-label={label} aria-invalid={hasError(frame.error)} style={styles.canvas}>
        <SignatureCanvas
          ref={canvas}
          style={{ maxWidth: Math.round((screen * MAX_HEIGHT) / PROPORTION), aspectRatio: 1 / PROPORTION }}
          picture={ground}
          disabled={disabled}
          label={label ?? frame['aria-label']}
          onChange={change}
          setScrollEnabled={setScrollEnabled}
        />
      </View>
    </InputFrame>
  );
}

const styles = StyleSheet.create({
  /** On the left, where the label lies on its border. */
  canvas: { alignItems: 'flex-start' },
  /** Mostly below the button, since what lies right above it is the area to sign in. */
  touchTarget: { position: 'absolute', top: -4, right: 0, bottom: -28, left: 0 },
});
