/*
 * Lists the messages as cards and opens the one that is pressed. The choice travels through the
 * store: `open` sets the selected id and then navigates, and the same id marks the card in the
 * list. Each card looks up its sender's name itself.
 */
import { FlatList, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Card, Row, Tag, Text } from '~/components';
import type { ThemeColor } from '~/components/theme';
import { dateTime } from '~/core/dateTime';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectMessages } from '~/models/people/notificationMessages';
import { selectUserName } from '~/models/people/users';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute, NotificationMessageStatuses, type RecordOf } from '~/schema';

/** The messages from the office, newest first. */
export function MessageListScreen() {
  const { t } = useTranslation('screens:NotificationMessages');
  const { navigate } = useNavigation();
  const messages = useSelector(selectMessages);
  const selectedId = useSelector(({ notificationMessages }: RootState) => notificationMessages.selectedId);
  // The id is stored before the navigation because the route gets no parameters. A message without
  // an id selects '', which means none.
  function open(id = '') {
    store.dispatch.notificationMessages.setSelected(id);
    navigate(ERoute.NOTIFICATION_MESSAGE);
  }
  // The hint replaces the list altogether, so it can fill the screen and be centred in it.
  if (!messages.length)
    return (
      <View style={styles.empty}>
        <Text color="grey700">{t('empty')}</Text>
      </View>
    );
  // FlatList draws its items again only if its own props change. The messages stay the same when
  // another one is selected, so `extraData` passes the selection on to keep the marked card right.
  return (
    <FlatList
      data={messages}
      extraData={selectedId}
      keyExtractor={({ NotificationMessageId = '' }) => NotificationMessageId}
      renderItem={({ item }) => (
        <MessageCard
          message={item}
          isFocused={item.NotificationMessageId === selectedId}
          onPress={() => open(item.NotificationMessageId)}
        />
      )}
      contentContainerStyle={styles.list}
    />
  );
}

interface MessageCardProps {
  message: RecordOf<'NotificationMessage'>;
  isFocused: boolean;
  onPress: () => void;
}

function MessageCard({ message, isFocused, onPress }: MessageCardProps) {
  const { t } = useTranslation('screens:NotificationMessages');
  const { Status = '', SentBy = '', SentOn, Message } = message;
  const sender = useSelector((state: RootState) => selectUserName(state, SentBy));
  // Every status other than PENDING gets the confirmed look, including a missing one.
  const isPending = Status === NotificationMessageStatuses.PENDING;
  // The annotation keeps the pair a tuple of theme colours. Without it TypeScript would infer an
  // array of plain strings.
  const [color, background]: [ThemeColor, ThemeColor] = isPending
    ? ['black', 'amber50']
    : ['green500', 'green50'];
  // Empty parts are filtered out before joining, so an unknown sender leaves the date alone,
  // without a dash in front of it.
  return (
    <Card type="navigation" dir="column" focused={isFocused} onPress={onPress}>
      <Row justify="space-between" style={styles.head}>
        <Tag type="contained" color={color} background={background}>
          {t(isPending ? 'pending' : 'confirmed')}
        </Tag>
        <Text type="body2" color="grey700" style={styles.sender}>
          {[sender, dateTime(SentOn).toDateFormat()].filter(Boolean).join(' - ')}
        </Text>
      </Row>
      <Text type="body2" numberOfLines={2}>
        {Message}
      </Text>
    </Card>
  );
}

const styles = StyleSheet.create({
  list: { gap: 12, padding: 10, paddingBottom: 40 },
  empty: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  head: { flexWrap: 'wrap', gap: 8, marginBottom: 12 },
  sender: { flexShrink: 1 },
});
