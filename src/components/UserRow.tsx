/*
 * Puts an avatar, chosen by e-mail address, beside a name that is cut to one line.
 */
import { StyleSheet } from 'react-native';
import { getUserName } from '~/models/people/users';
import type { RecordOf } from '~/schema';
import { Avatar } from './Avatar';
import { Row } from './Stack';
import { Text } from './Text';
import type { TextType } from './theme';

/**
 * The user's fields are separate props, so a record can be spread into the row. What remains after
 * the two display props goes to `getUserName`.
 */
interface UserRowProps extends Pick<RecordOf<'User'>, 'Email' | 'FirstName' | 'LastName'> {
  avatarSize?: number;
  textType?: TextType;
}

/** A user's picture and name, or the e-mail address if the name isn't known. */
export const UserRow = ({ avatarSize = 40, textType = 'body1', ...user }: UserRowProps) => (
  <Row style={styles.row}>
    <Avatar email={user.Email} size={avatarSize} />
    <Text type={textType} numberOfLines={1} style={styles.name}>
      {getUserName(user)}
    </Text>
  </Row>
);

/**
 * The name may shrink, so a long one is cut instead of running out of the row.
 */
const styles = StyleSheet.create({ row: { flex: 1, gap: 10 }, name: { flexShrink: 1 } });
