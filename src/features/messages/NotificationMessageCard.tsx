/*
 * Draws one message as a card that can be pressed, with a tag for its status. The card finds the
 * sender's name and the selection in the store by itself, so its parent passes only the record and
 * what a press does.
 */
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Card, Tag, Text } from '~/components';
import { dateTime } from '~/core/dateTime';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectUserName } from '~/models/people/users';
import { NotificationMessageStatuses, type RecordOf } from '~/schema';

/**
 * The props extend the record, so a list can spread a message straight into the card.
 */
interface NotificationMessageCardProps extends RecordOf<'NotificationMessage'> {
  onPress: () => void;
}

/**
 * `as const` keeps the colours and translation keys as literal types instead of plain strings.
 */
const looks = {
  PENDING: { color: 'amber500', background: 'amber50', label: 'screens:NotificationMessages.pending' },
  CONFIRMED: { color: 'green500', background: 'green50', label: 'screens:NotificationMessages.confirmed' },
} as const;

/** The beginning of a message, who has sent it, and whether the user has confirmed it. */
export function NotificationMessageCard({
  NotificationMessageId,
  Message,
  SentBy,
  SentOn,
  Status,
  onPress,
}: NotificationMessageCardProps) {
  const { t } = useTranslation();
  const sender = useSelector((state: RootState) => selectUserName(state, SentBy));
  // The selector answers yes or no, so a new selection redraws only the cards whose answer
  // changes.
  const isOpen = useSelector(
    ({ notificationMessages }: RootState) => notificationMessages.selectedId === NotificationMessageId,
  );
  // Any status but CONFIRMED, also a missing one, looks pending. The label is taken out because
  // the rest is spread into the tag as its props.
  const { label, ...look } =
    looks[Status === NotificationMessageStatuses.CONFIRMED ? 'CONFIRMED' : 'PENDING'];
  return (
    <Card type="navigation" dir="column" focused={isOpen} onPress={onPress}>
      <View style={styles.head}>
        <Tag type="contained" {...look}>
          {t(label)}
        </Tag>
        <Text type="body2" color="grey700" style={styles.sender}>
          {`${sender} - ${SentOn ? dateTime(SentOn).toDateFormat() : ''}`}
        </Text>
      </View>
      <Text type="body2" numberOfLines={2}>
        {Message}
      </Text>
    </Card>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8, marginBottom: 21 },
  sender: { flex: 1, textAlign: 'right' },
});
