/*
 * Shows pictures as tiles with a delete button each, followed by a tile that adds another. It
 * keeps no list of its own: presses only call the parent, and the grid changes when a new `value`
 * arrives. `useBaseInput` supplies the shared rules for label, error and disabling, so that this
 * grid behaves like the other inputs.
 */
import { Image, View } from 'react-native';
import { TouchTarget } from '~/headless/TouchTarget';
import { useTranslation } from '~/i18n';
import { Caption, ErrorText, RequiredMark } from '../inputs/Caption';
import { type InputProps, useBaseInput } from '../inputs/useBaseInput';
import { Icon } from '../primitives/Icon';
import { Pressable } from '../primitives/Pressable';
import { Text } from '../primitives/Text';
import { createStylesheet } from '../theme';

interface Props<Picture> {
  /**
   * The name of each picture is its React key and must be unique in the list. Its `base64` goes to
   * the image unchanged as the address, so it has to be a full data URI. A picture without it
   * appears as a question mark that can't be opened but can still be removed.
   */
  value?: Picture[];
  onAddImage: () => void;
  /**
   * Without it the pictures are shown, but their buttons are disabled.
   */
  onImagePress?: (image: Picture) => void;
  onRemoveImage: (image: Picture) => void;
  /**
   * Hides the adding tile once reached: with a limit of 3 it shows for two pictures, not for
   * three. Pictures beyond the limit are still displayed, and without a limit the tile stays.
   */
  maxImageCount?: number;
  /** Below the icon of the tile that adds a picture. */
  uploadLabel?: string;
}

type BaseProps = Pick<InputProps<unknown>, 'label' | 'error' | 'required' | 'disabled' | 'loading'>;

/** A grid of pictures. Whoever shows it adds and removes them. */
export function ImageUpload<Picture extends { base64?: string; name: string }>({
  value = [],
  onAddImage,
  onImagePress,
  onRemoveImage,
  maxImageCount = Number.POSITIVE_INFINITY,
  uploadLabel,
  ...input
}: Props<Picture> & BaseProps) {
  const { t } = useTranslation('commons');
  // `value` was taken out before and isn't part of `input`, so the hook knows nothing of the
  // pictures. Only the frame's values and the description for screen readers are used here.
  const { base, aria } = useBaseInput<unknown, unknown>(input);
  // `disabled` is also true while loading, so the buttons for adding and removing disappear during
  // that time, too. `errorId` links the message below the grid with the group's description.
  const { label, required, error, errorId, disabled } = base;
  return (
    <View
      role="group"
      aria-label={label}
      aria-invalid={Boolean(error)}
      aria-describedby={aria['aria-describedby']}
    >
      {label ? <Caption label={label} required={required} /> : required && <RequiredMark />}
      <View style={styles.tiles}>
        {value.map((image, index) => (
          <View key={image.name} style={styles.tile}>
            {image.base64 ? (
              <Pressable
                aria-label={`${label} ${index + 1}`}
                disabled={disabled || !onImagePress}
                onPress={() => onImagePress?.(image)}
              >
                <Image source={{ uri: image.base64 }} style={styles.picture} />
              </Pressable>
            ) : (
              <View style={styles.dashed}>
                <Icon name="question-mark" size={26} color="grey600" />
              </View>
            )}
            {!disabled && (
              <Pressable
                aria-label={`${t('delete')} ${index + 1}`}
                onPress={() => onRemoveImage(image)}
                style={styles.remove}
              >
                <TouchTarget />
                <Icon name="close" size={16} color="grey600" />
              </Pressable>
            )}
          </View>
        ))}
        {!disabled && value.length < maxImageCount && (
          <Pressable aria-label={uploadLabel || label || t('add')} onPress={onAddImage} style={styles.dashed}>
            <Icon name="add-a-photo" size={26} color="grey600" />
            {!!uploadLabel && (
              <Text typography="caption" color="grey600">
                {uploadLabel}
              </Text>
            )}
          </Pressable>
        )}
      </View>
      <ErrorText id={errorId} error={error} />
    </View>
  );
}

/**
 * The picture is 100 wide in a tile of 90, and the tile's hidden overflow cuts off the rest at the
 * right and the bottom. The dashed box has the size of a tile, so the placeholder and the adding
 * tile line up with the pictures.
 */
const styles = createStylesheet(({ colors, spacing }) => ({
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.lg },
  tile: { width: 90, height: 90, borderRadius: 6, overflow: 'hidden' },
  picture: { width: 100, height: 100 },
  dashed: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 90,
    height: 90,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderRadius: 6,
    borderColor: colors.grey400,
    backgroundColor: colors.grey200,
  },
  remove: {
    position: 'absolute',
    top: 4,
    right: 4,
    borderRadius: 12,
    padding: 3,
    backgroundColor: colors.grey300,
  },
}));
