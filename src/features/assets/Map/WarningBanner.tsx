import { StyleSheet } from 'react-native';
import { Icon } from '~/components/Icon';
import { Row } from '~/components/Stack';
import { Text } from '~/components/Text';
import { theme } from '~/components/theme';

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
