import { StyleSheet, View } from 'react-native';
import { Row } from './Stack';
import { Tag } from './Tag';
import { Text } from './Text';

interface FieldRowProps {
  /** What the value is. */
  field: string;
  /** Several texts are shown as chips. */
  value?: string | string[];
}

/** A value beside its label. */
export const FieldRow = ({ field, value = '' }: FieldRowProps) => (
  <Row align="flex-start" style={styles.row}>
    <View style={styles.field}>
      <Text type="body2" color="grey500">
        {field}
      </Text>
    </View>
    {typeof value === 'string' ? (
      <Text type="body2" style={styles.value}>
        {value}
      </Text>
    ) : (
      <Row style={[styles.value, styles.chips]}>
        {value.map((text, place) => (
          <Tag key={place.toString()} type="contained" background="black8" style={styles.chip}>
            {text}
          </Tag>
        ))}
      </Row>
    )}
  </Row>
);

const styles = StyleSheet.create({
  row: { paddingVertical: 4 },
  /**
   * Wide enough for its longest word, also when texts are large. The word may come close to the value, so that the values of
   * several rows stay below each other.
   */
  field: {
    width: 'calc(25% + 7px)' as '25%',
    minWidth: 'min-content' as 'auto',
    maxWidth: '50%',
    paddingRight: 4,
  },
  value: { flex: 1 },
  chips: { flexWrap: 'wrap', columnGap: 6, rowGap: 12 },
  /** As high as a line of text. */
  chip: { maxWidth: '100%', marginVertical: -3, borderRadius: 16, paddingHorizontal: 10 },
});
