/*
 * Draws a centred panel with pictures, a fixed subtitle and a line that the caller chooses. The
 * choices are translation keys, which are only translated while the panel is drawn.
 */
import { Image, StyleSheet, View } from 'react-native';
import { images } from '~/assets/images';
import { Text } from '~/components';
import { setTestID, testIds } from '~/components/testIds';
import { theme } from '~/components/theme';
import { useTranslation } from '~/i18n';

/** Texts that ask the user to choose something on the left. */
export const EmptyType = {
  ORDER: 'screens:Empty.order',
  ACTION: 'screens:Empty.action',
  ITEM: 'screens:Empty.item',
  MESSAGE: 'screens:Empty.message',
} as const;
/**
 * Shares its name with the table, so that one import brings both. It is the union of the table's
 * values, which `as const` keeps literal.
 */
export type EmptyType = (typeof EmptyType)[keyof typeof EmptyType];

/** The right pane on tablets, until the user chooses something in the left one. */
export function EmptyState({ type }: { type: EmptyType }) {
  // No namespace is given here, so the keys must carry the prefix `screens:`.
  const { t } = useTranslation();
  return (
    <View style={styles.panel}>
      <View aria-hidden style={styles.pictures}>
        <Image source={images.cloud} resizeMode="contain" style={styles.cloud} />
        <Image source={images.person} resizeMode="contain" style={styles.person} />
      </View>
      <Text {...setTestID(testIds.empty.title)} type="h3" align="center">
        {t('screens:Empty.subtitle')}
      </Text>
      <Text align="center">{t(type)}</Text>
    </View>
  );
}

/**
 * The person lies over the lower right of the cloud and takes no space. A radius of 40 turns its
 * 80 by 80 square into a circle.
 */
const styles = StyleSheet.create({
  panel: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 10, padding: 30 },
  pictures: { width: '100%', maxWidth: 320, marginBottom: 10 },
  cloud: { width: '100%', height: 180 },
  person: {
    position: 'absolute',
    right: 30,
    bottom: 0,
    width: 80,
    height: 80,
    borderRadius: 40,
    backgroundColor: theme.colors.grey300,
  },
});
