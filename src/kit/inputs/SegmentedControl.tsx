/*
 * Draws a strip of equally wide tabs and reports the position of a pressed one. It keeps no state,
 * so the mark moves only when the caller passes the new `index` back.
 */
import { View } from 'react-native';
import { Text } from '../primitives/Text';
import { createStylesheet, hexToRGBA, spacing } from '../theme';
import { Choice } from './Choice';

interface Props {
  /** An empty item isn't shown, but keeps its index. */
  items: ({ key: string; title: string } | null | undefined | false | '')[];
  /**
   * Counts empty items too. If it points at one of them, no tab is marked.
   */
  index?: number;
  /**
   * Also called for the tab that is already selected.
   */
  onChange?: (index: number) => void;
}

export const SegmentedControl = ({ items, index = 0, onChange }: Props) => (
  <View role="tablist" style={styles.strip}>
    {items.map((item, position) => {
      // Positions come from the full list: in [a, null, b] a press on b reports 2, and an `index`
      // of 2 marks it.
      const isSelected = position === index;
      return (
        item && (
          <Choice
            key={item.key}
            role="tab"
            aria-selected={isSelected}
            onPress={() => onChange?.(position)}
            style={[styles.segment, isSelected && styles.selected]}
          >
            <Text
              typography={isSelected ? 'h7' : 'body2'}
              style={isSelected ? styles.chosenTitle : styles.title}
            >
              {item.title}
            </Text>
          </Choice>
        )
      );
    })}
  </View>
);

const styles = createStylesheet(({ colors }) => ({
  strip: { flexDirection: 'row', padding: spacing.xs, borderRadius: 4, backgroundColor: colors.grey300 },
  // The titles are as wide as their segments, so that a long word breaks there.
  segment: { flex: 1, justifyContent: 'center', minHeight: 48, paddingHorizontal: spacing.s },
  selected: { borderRadius: 4, backgroundColor: colors.white },
  title: { textAlign: 'center', color: hexToRGBA('black', 60) },
  chosenTitle: { textAlign: 'center', color: hexToRGBA('black', 87) },
}));
