/*
 * Lists the messages and opens the pressed one by way of the store. The next screen reads the
 * selected id there, as the route carries no parameters.
 */
import { StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import { Text } from '~/components';
import { type RootState, store } from '~/core/store';
import { List } from '~/headless/List';
import { useTranslation } from '~/i18n';
import { selectMessages } from '~/models/people/notificationMessages';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import { NotificationMessageCard } from './NotificationMessageCard';

/** All messages from the office, newest first. */
export function NotificationMessageListScreen() {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  const messages = useSelector((state: RootState) => selectMessages(state));

  // Selects first and navigates second, so that the opened screen finds its message at its first
  // drawing. That screen keeps what it finds then as its starting state.
  function open(id = '') {
    store.dispatch.notificationMessages.setSelected(id);
    navigate(ERoute.NOTIFICATION_MESSAGE);
  }
  // The cards ask the store for the selection themselves, so the list needs no extra prop to
  // notice a change of it.
  return (
    <List
      data={messages}
      keyExtractor={({ NotificationMessageId = '' }) => NotificationMessageId}
      renderItem={({ item }) => (
        <NotificationMessageCard {...item} onPress={() => open(item.NotificationMessageId)} />
      )}
      ListEmptyComponent={
        <Text type="body1" color="grey500" align="center" style={styles.empty}>
          {t('screens:NotificationMessages.empty')}
        </Text>
      }
      contentContainerStyle={styles.list}
    />
  );
}

const styles = StyleSheet.create({
  list: { gap: 12, padding: 10, paddingBottom: 80 },
  empty: { paddingVertical: 40 },
});
