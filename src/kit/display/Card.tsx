/*
 * Wraps each child in a padded section of its own, with lines between them if wanted. A focused
 * card gets its frame from an extra view on top, so the layout stays the same.
 */
import { Children, Fragment } from 'react';
import { View, type ViewProps } from 'react-native';
import { colors, createStylesheet, spacing } from '../theme';

interface CardProps extends ViewProps {
  /** Marks the card as the one shown beside the list. */
  focused?: boolean;
  /** Draws lines between the children. */
  showSeparator?: boolean;
}

/** A white card in which each child has its own section. */
export function Card({ children, focused = false, showSeparator = true, style, ...rest }: CardProps) {
  // toArray already drops null, undefined and booleans. Empty strings and zeros go as well, since
  // conditions such as "count && ..." leave them behind and each would get an empty section or a
  // stray 0.
  const sections = Children.toArray(children).filter(child => child !== '' && child !== 0);
  return (
    <View {...rest} style={[styles.card, focused && styles.focused, style]}>
      {sections.map((section, index) => (
        <Fragment key={index.toString()}>
          {showSeparator && index > 0 && <View style={styles.separator} />}
          <View
            style={[styles.section, (sections.length === 1 || (showSeparator && !index)) && styles.first]}
          >
            {section}
          </View>
        </Fragment>
      ))}
      {focused && <View style={styles.focus} />}
    </View>
  );
}

/**
 * The focus frame is 2 wide and reaches 1 outwards over the card's own border, which turns
 * transparent but keeps its width. It lies above the sections, so it must let presses through.
 */
const styles = createStylesheet(() => ({
  card: {
    width: '100%',
    minHeight: 52,
    borderWidth: 1,
    borderColor: colors.grey300,
    borderRadius: 4,
    backgroundColor: colors.white,
  },
  focused: { borderColor: colors.transparent },
  section: { justifyContent: 'center', paddingHorizontal: spacing.lg, paddingVertical: spacing.md },
  first: { minHeight: 52 },
  separator: { height: 1, backgroundColor: colors.grey300 },
  focus: {
    position: 'absolute',
    top: -1,
    right: -1,
    bottom: -1,
    left: -1,
    borderWidth: 2,
    borderColor: colors.primary,
    borderRadius: 4,
    pointerEvents: 'none',
  },
}));
