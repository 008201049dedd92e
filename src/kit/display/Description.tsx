/*
 * Shows a text whole if it is short, or else its beginning with a button for the rest. The button
 * unfolds the text in place on a tablet and opens the ActionSheet through its ref on a phone.
 * Plain text and HTML take the same path and differ only in how they are shortened and drawn.
 */
import { useMemo, useRef, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { followLink } from '~/core/followLink';
import { Markup } from '~/device/Markup';
import { shorten, shortenMarkup } from '~/device/shorten';
import { useDimensions } from '~/hooks/useDimensions';
import { useTranslations } from '../config';
import { Text } from '../primitives/Text';
import { createStylesheet, spacing } from '../theme';
import { ActionSheet, type ActionSheetHandle } from './ActionSheet';
import { Button } from './Button';

interface DescriptionProps {
  children?: string;
  /** The text is HTML. */
  html?: boolean;
}

/** The letters that a shortened text shows. */
const SHOWN = 180;

/** Shortens a long text. A button shows the whole text: in place on a tablet, in a sheet on a phone. */
export function Description({ children: text = '', html = false }: DescriptionProps) {
  const { showMore, showLess, closeLabel } = useTranslations().description;
  const { isTablet } = useDimensions();
  const [isExpanded, setExpanded] = useState(false);
  const sheet = useRef<ActionSheetHandle>(null);
  // Undefined means that the text needs no shortening, in which case there is no button either.
  // Memoized so that unfolding doesn't shorten the text again.
  const beginning = useMemo(() => (html ? shortenMarkup : shorten)(text, SHOWN), [html, text]);
  const isLong = beginning !== undefined;
  // Expanded text can always be folded in place, even if the screen has since stopped counting as
  // a tablet, because the button checks isExpanded too.
  const isShort = isLong && !isExpanded;
  const shown = isShort ? beginning : text;
  return (
    <View>
      {html ? (
        <View style={isShort && styles.short} dataSet={isShort ? { short: '' } : undefined}>
          <Markup html={shown} onLink={followLink} />
        </View>
      ) : (
        <Text typography="body2">{shown}</Text>
      )}
      {isLong && (
        <Button
          onPress={() => (isTablet || isExpanded ? setExpanded(!isExpanded) : sheet.current?.show())}
          style={styles.toggle}
        >
          {isExpanded ? showLess : showMore}
        </Button>
      )}
      <ActionSheet ref={sheet}>
        <View style={styles.sheet}>
          <Button color="grey600" onPress={() => sheet.current?.hide()} style={styles.close}>
            {closeLabel}
          </Button>
          <ScrollView>
            {html ? <Markup html={text} onLink={followLink} /> : <Text typography="body2">{text}</Text>}
          </ScrollView>
        </View>
      </ActionSheet>
    </View>
  );
}

/**
 * The beginning of an HTML text can still be tall, through headings or lists for instance, so its
 * height is cut at 120 as well.
 */
const styles = createStylesheet(() => ({
  short: { maxHeight: 120, overflow: 'hidden' },
  toggle: { alignSelf: 'flex-start', minHeight: 36 },
  sheet: { minHeight: 200, maxHeight: 500, flexShrink: 1 },
  close: { alignSelf: 'flex-start', marginBottom: spacing.m },
}));
