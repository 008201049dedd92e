/*
 * Shows a warning as an icon beside its text, in a row whose role `status` lets screen readers
 * announce it without moving the focus.
 */
import { StyleSheet } from 'react-native';
import { Icon } from '../Icon';
import { Row } from '../Stack';
import { Text } from '../Text';
import { theme } from '../theme';

export const WarningBanner = ({ children }: { children: string }) => (
  <Row role="status" style={styles.banner}>
    <Icon name="warning-amber" size={24} color="grey700" />
    <Text type="body2" style={styles.text}>
      {children}
    </Text>
  </Row>
);

const styles = StyleSheet.create({
  banner: { gap: 10, padding: 10, backgroundColor: theme.colors.amber50 },
  text: { flex: 1 },
});
