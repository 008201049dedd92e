/*
 * Renders pairs of name and value as rows with two equally wide columns, with a dash for a missing
 * or empty value, while a 0 is kept as a real value.
 */
import { StyleSheet } from 'react-native';
import { Row, Text } from '~/components';

export type Fact = [name: string, value?: string | number];

/** What the office knows about a device or a register. */
export const Facts = ({ facts }: { facts: Fact[] }) =>
  facts.map(([name, value], place) => (
    <Row key={place.toString()} style={styles.fact}>
      <Text type="body2" color="grey700" style={styles.text}>
        {name}
      </Text>
      <Text type="body2" style={styles.text}>
        {value || value === 0 ? value : '-'}
      </Text>
    </Row>
  ));

const styles = StyleSheet.create({
  fact: { gap: 12 },
  text: { flex: 1 },
});
