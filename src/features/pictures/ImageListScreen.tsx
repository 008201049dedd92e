/*
 * Shows the pictures of one object as a grid and adds new ones. The route parameters name the
 * owner, and the same owner is used to select the pictures and to label the added ones, so these
 * appear in the grid once they are in the store. A press opens the editor beside the list, and the
 * selection in the store then decides which pictures are faded.
 */
import { Image, Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Card, FLOAT_ROOM, FloatButton } from '~/components';
import { useNewPictures } from '~/components/media/useNewPictures';
import { getExtension, getFullBase64 } from '~/core/helpers/files';
import { generateKey } from '~/core/labels';
import { orReport } from '~/core/report';
import { type RootState, store } from '~/core/store';
import type { ChosenPicture } from '~/device/pictures/choosePictures';
import type { Picture } from '~/device/pictures/preparePicture';
import { useTranslation } from '~/i18n';
import { selectAttachments } from '~/models/attachments/attachments';
import { UtilsManager } from '~/platform';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';

/** The pictures of an order or a ticket. Each opens in the editor. */
export function ImageListScreen() {
  const { t } = useTranslation('screens:ImageList');
  const { objectId, objectType, isStaged = false, isLocked } = useRouteParams(ERoute.IMAGE_LIST);
  const { openBeside } = useNavigation();
  const pictures = useSelector((state: RootState) => selectAttachments(state, objectId, objectType));
  const selectedId = useSelector(({ attachments }: RootState) => attachments.selectedId);
  // Without a selection nothing is faded. With 'a' selected, 'a' stays clear and 'b' is blurred
  // and faded.
  const isFaded = (key: string) => !!selectedId && selectedId !== key;
  const total = pictures.length;
  const { addAttachments } = store.dispatch.attachments;

  // Spread into each new record. A record with another ObjectId or ObjectType would belong to a
  // different list.
  const owner = { ObjectId: objectId, ObjectType: objectType, isStaged };
  const addPictures = useNewPictures({
    multiple: true,
    // A photo just taken comes without a file name, so a generated id becomes its description. The
    // extension is derived from the type: 'image/jpeg' gives 'jpeg'.
    onPictureTaken: async ({ base64, type }: Picture) =>
      addAttachments([
        {
          ...owner,
          Description: await orReport(UtilsManager.generateUUID()),
          Data: base64,
          Extension: type.replace('image/', ''),
          MetaInformation: { MimeType: type, Size: '0' },
        },
      ]),
    // All chosen files go into one addAttachments call. Here the name, extension and size come
    // from the file: with the extension 'jpg', 'pump.jpg' is stored under the description 'pump'.
    onImageSelected: (chosen: ChosenPicture[]) =>
      addAttachments(
        chosen.map(({ name, base64, type, size }) => {
          const extension = getExtension(name);
          return {
            ...owner,
            Description: name.replace(`.${extension}`, ''),
            Data: base64,
            Extension: extension,
            MetaInformation: { MimeType: type, Size: String(size) },
          };
        }),
      ),
  });
  // isStaged has to travel along, because the editor chooses between the staged and the stored
  // picture by it when it saves or deletes.
  const open = (pictureKey: string) =>
    openBeside(ERoute.IMAGE_EDITOR, { pictureKey, move: ERoute.IMAGE_LIST, isLocked, isStaged });
  // A locked list still shows its pictures, but they can't be pressed and the button for adding is
  // gone. A picture without a usable description is announced by the screen's title, and
  // aria-current is left out rather than set to false for those not selected.
  return (
    <View style={styles.screen}>
      <ScrollView contentContainerStyle={styles.content}>
        {total > 0 && (
          <Card title={t(total === 1 ? 'images_singular' : 'images_plural', { total })} style={styles.card}>
            {pictures.map(({ key, Description, Data = '', MetaInformation }) => (
              <Pressable
                key={key}
                role="button"
                aria-label={generateKey(Description) || t('navHeader')}
                aria-current={selectedId === key || undefined}
                disabled={isLocked}
                onPress={() => open(key)}
                style={styles.frame}
              >
                <Image
                  source={{ uri: getFullBase64(Data, MetaInformation?.MimeType ?? '') }}
                  accessibilityIgnoresInvertColors
                  blurRadius={isFaded(key) ? 4 : 0}
                  style={[styles.picture, isFaded(key) && styles.faded]}
                />
              </Pressable>
            ))}
          </Card>
        )}
      </ScrollView>
      {!isLocked && <FloatButton icon="plus" onPress={addPictures} />}
    </View>
  );
}

/**
 * The padding at the end lets the last row scroll clear of the floating button, which lies over
 * the list.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  content: { paddingBottom: FLOAT_ROOM },
  card: { margin: 8 },
  frame: { width: 96, aspectRatio: 1, marginRight: 12, marginBottom: 12 },
  picture: { width: '100%', height: '100%', borderRadius: 4 },
  faded: { opacity: 0.2 },
});
