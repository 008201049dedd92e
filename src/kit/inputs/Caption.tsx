import { Text } from '../primitives/Text';
import { createStylesheet } from '../theme';

/** The line above an input, with a star when it must be filled. */
export function Caption({ label, required }: { label?: string; required?: boolean }) {
  if (!label) return null;
  return (
    <Text typography="caption" style={styles.caption}>
      {label}
      {required && <RequiredMark />}
    </Text>
  );
}

/** Hidden from screen readers, since the input itself tells them that it is required. */
export const RequiredMark = () => (
  <Text typography="caption" color="error" aria-hidden>
    {' *'}
  </Text>
);

/** The error below an input. Screen readers read it out as soon as it appears. */
export function ErrorText({ error, id }: { error?: string; id?: string }) {
  if (!error) return null;
  return (
    <Text id={id} typography="caption" color="errorDark" aria-live="polite" style={styles.error}>
      {error}
    </Text>
  );
}

const styles = createStylesheet(({ utils, spacing }) => ({
  caption: { color: utils.hexToRGBA('black', 60), marginBottom: spacing.s },
  error: { marginTop: spacing.s },
}));
