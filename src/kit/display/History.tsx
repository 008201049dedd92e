/*
 * Draws a breadcrumb from the path that a `useHistory` control holds. The row measures its own
 * width, `countFitting` estimates from it how many of the newest entries fit, and the remaining
 * ones move into a pop-over behind a button. Presses go back to the control through `goto` and
 * `reset`, and the changed path arrives with the next render, so no copy of the path is kept here.
 */
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { TouchTarget } from '~/headless/TouchTarget';
import { useTranslation } from '~/i18n';
import { Popover, type PopoverHandle } from '../overlays/Popover';
import { Icon } from '../primitives/Icon';
import { Pressable } from '../primitives/Pressable';
import { Text } from '../primitives/Text';
import { createStylesheet, spacing } from '../theme';
import { countFitting, type useHistory } from './historyPath';

interface Props {
  control?: ReturnType<typeof useHistory>;
  /** The name of the beginning. It is only shown there. */
  homeLabel?: string;
}

/** A breadcrumb: the way to the beginning and the newest entries. The older ones are in a pop-over. */
export function History({ control, homeLabel = '' }: Props) {
  const { t } = useTranslation('commons');
  // Stays 0 until the first layout. Until then a newest entry of two or more letters counts as too
  // long, so the whole path starts in the pop-over.
  const [width, setWidth] = useState(0);
  const more = useRef<PopoverHandle>(null);
  // Comes after the hooks, so that their order stays the same when the control appears or goes
  // away.
  if (!control) return null;

  const { path, currentPath, reset, goto } = control;
  const fitting = countFitting(path, width, homeLabel);
  // With five entries of which three fit, this takes the first two, and the row starts at index 2.
  // Both slices meet there, so no entry is lost or drawn twice. When all fit, this is empty and
  // the pop-over isn't drawn.
  const older = path.slice(0, path.length - fitting);
  const open = (entry: string) => {
    // Hides the pop-over before the path gets shorter, since `goto` can leave no older entries and
    // thereby remove it. The ref is empty when an entry in the row is pressed while there is no
    // pop-over.
    more.current?.hide();
    goto(entry);
  };
  const toButton = (entry: string) => (
    <Pressable key={entry} onPress={() => open(entry)} style={styles.entry}>
      <TouchTarget />
      <Text typography="body2" color={entry === currentPath ? 'black' : 'blue400'} numberOfLines={1}>
        {entry}
      </Text>
    </Pressable>
  );
  return (
    <View onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)} style={styles.row}>
      <Pressable aria-label={homeLabel} onPress={reset} style={styles.home}>
        <TouchTarget />
        <Icon name="house" color="grey700" />
        {!path.length && !!homeLabel && <Text typography="body2">{homeLabel}</Text>}
      </Pressable>
      {older.length > 0 && (
        <Popover ref={more}>
          <Popover.Outer>
            {({ ref }) => (
              <View ref={ref} style={styles.step}>
                <Text color="grey700"> / </Text>
                <Pressable aria-label={t('more')} onPress={() => more.current?.show()}>
                  <TouchTarget />
                  <Icon name="more-horiz" color="grey700" />
                </Pressable>
              </View>
            )}
          </Popover.Outer>
          <Popover.Inner>
            <View style={styles.older}>{older.map(toButton)}</View>
          </Popover.Inner>
        </Popover>
      )}
      {path.slice(older.length).map(entry => (
        <View key={entry} style={styles.step}>
          <Text color="grey700"> / </Text>
          {toButton(entry)}
        </View>
      ))}
    </View>
  );
}

/**
 * The widths are only estimated by the number of letters. Entries that turn out wider can shrink,
 * and their text is cut to one line.
 */
const styles = createStylesheet(() => ({
  row: { flexDirection: 'row', alignItems: 'center', minHeight: 48, paddingHorizontal: spacing.lg },
  home: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  step: { flexDirection: 'row', alignItems: 'center', flexShrink: 1 },
  entry: { flexShrink: 1 },
  older: { gap: spacing.xxxl, padding: spacing.lg },
}));
