/*
 * Fills the place of an empty list with a reason, picked from two flags: a short line for a search
 * or filter without matches, or a panel with a picture for a missing connection or a backlog
 * without orders.
 */
import { Image, StyleSheet } from 'react-native';
import { images } from '~/assets/images';
import { Column, Text } from '~/components';
import { useTranslation } from '~/i18n';

/** Says why the list is empty. */
export function ListEmptyState({ isOnline, isFiltered }: { isOnline: boolean; isFiltered: boolean }) {
  const { t } = useTranslation();
  // The filter only matters online. Offline, even a filtered list gets the connection panel, since
  // nothing can be said about matches then.
  if (isOnline && isFiltered)
    return (
      <Text align="center" color="grey700" style={styles.text}>
        {t('commons:empty')}
      </Text>
    );
  // With "as const" the keys keep their literal types instead of widening to string, so t gets
  // exact text keys.
  const { title, description, picture } = isOnline
    ? ({
        title: 'screens:TeamBacklog.noWorkOrders',
        description: 'screens:TeamBacklog.noWorkOrdersDescription',
        picture: images.noteIllustration,
      } as const)
    : ({
        title: 'screens:TeamBacklog.noInternetConnection',
        description: 'screens:TeamBacklog.connectToInternet',
        picture: images.warningIllustration,
      } as const);
  return <EmptyPanel title={t(title)} description={t(description)} picture={picture} />;
}

interface PanelProps {
  title: string;
  description: string;
  picture: { uri: string };
}

/** A picture with an explanation, in place of a list. */
export const EmptyPanel = ({ title, description, picture }: PanelProps) => (
  <Column align="center" style={styles.panel}>
    <Image aria-hidden source={picture} resizeMode="contain" style={styles.picture} />
    <Text align="center">{title}</Text>
    <Text type="body2" color="grey700" align="center">
      {description}
    </Text>
  </Column>
);

const styles = StyleSheet.create({
  text: { paddingVertical: 40 },
  panel: { gap: 10, padding: 30 },
  picture: { width: 144, height: 144 },
});
