/*
 * Fills the space it gets with a grey icon and a translated line in the centre, and takes no
 * props, so it can serve as a route's component directly.
 */
import { StyleSheet, View } from 'react-native';
import { Icon, Text } from '~/components';
import { useTranslation } from '~/i18n';

/** The placeholder for a screen that doesn't exist yet. */
export function ComingScreen() {
  const { t } = useTranslation('screens');
  return (
    <View style={styles.screen}>
      <Icon name="hammer-wrench" size={40} color="grey700" />
      <Text color="grey700" align="center">
        {t('Empty.coming')}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 15, padding: 30 },
});
