/*
 * Binds the image grid to a form value that its owner holds. New pictures from the camera or from
 * the device are converted to `ImageRaw`, cut to the room that is left, named and handed to
 * `onChange` as a whole new list. Removal goes by name, which is why `addNamed` has to keep the
 * names of a list distinct.
 */
import type { ComponentProps } from 'react';
import { useTranslation } from '~/i18n';
import { ImageUpload } from '~/kit';
import { getErrorText, type InputError } from '../form/InputFrame';
import { getImageRawByDocument, getImageRawByPicture, type ImageRaw } from './imageRaw';
import { useNewPictures } from './useNewPictures';

type GridProps = Omit<ComponentProps<typeof ImageUpload>, 'value' | 'error' | 'onAddImage' | 'onRemoveImage'>;

interface Props extends GridProps {
  value?: ImageRaw[] | null;
  onChange?: (pictures: ImageRaw[]) => void;
  error?: InputError;
}

/** Takes or chooses pictures, one unless `maxImageCount` allows more. */
export function ImagePicker({ value, onChange, error, maxImageCount = 1, ...rest }: Props) {
  const { t } = useTranslation('commons');
  const pictures = value ?? [];
  const room = maxImageCount - pictures.length;
  // With three allowed and one present, only the first two of the added are kept. Reducing one by
  // one lets each new picture see the names of those added just before it.
  const add = (added: ImageRaw[]) => onChange?.(added.slice(0, room).reduce(addNamed, pictures));
  const addPictures = useNewPictures({
    onPictureTaken: async picture => add([await getImageRawByPicture(picture)]),
    onImageSelected: chosen => add(chosen.map(getImageRawByDocument)),
    multiple: room > 1,
  });
  return (
    <ImageUpload
      label={t('captureImage')}
      {...rest}
      maxImageCount={maxImageCount}
      error={getErrorText(error)}
      value={pictures}
      onAddImage={addPictures}
      onRemoveImage={removed => onChange?.(pictures.filter(({ name }) => name !== removed.name))}
    />
  );
}

/** Some devices call every photo "image.jpg". A second one gets a number, so that it can be removed alone. */
function addNamed(pictures: ImageRaw[], added: ImageRaw): ImageRaw[] {
  const isTaken = (name: string) => pictures.some(picture => picture.name === name);
  let name = added.name;
  // The number goes before the extension: a second "image.jpg" becomes "image (2).jpg". Each try
  // starts from the original name, so the numbers don't pile up.
  for (let number = 2; isTaken(name); number++) name = added.name.replace(/(\.\w+)?$/, ` (${number})$1`);
  return [...pictures, { ...added, name }];
}
