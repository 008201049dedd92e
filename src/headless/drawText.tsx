import { Children, type ReactNode, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useTranslation } from '~/i18n';
import { getText } from './getText';
import { pressable } from './pressable';

/** How many characters are drawn at first, and how many more with each press. */
const PORTION = 5000;
/** No line on any screen has more characters. */
const LINE = 500;

/**
 * Lets a text break into more lines beside other things in a row. Otherwise it would push them out. Only a text with a
 * limited number of lines may also break its words. In a column a text keeps its height, or what follows would cover it.
 */
export const fitRow = (numberOfLines?: number) => (numberOfLines ? styles.limited : styles.whole);

/**
 * The content of a text. Phones take up to a minute to lay out a text of a hundred pages, so only its beginning is drawn,
 * with a button that shows more.
 *
 * A browser that translates the page puts elements of its own in place of texts, and React would go on changing the old texts. That
 * does no harm where a text is all that its element contains. So each text beside other parts gets an element of its own.
 */
export function drawText(content: ReactNode, numberOfLines = 0): ReactNode {
  const text = getText(content);
  if (text === undefined) return Children.map(content, part => (getText(part) ? <Text>{part}</Text> : part));
  if (numberOfLines) return cut(text, numberOfLines * LINE);
  return text.length > PORTION ? <Beginning text={text} /> : text;
}

function Beginning({ text }: { text: string }) {
  const { t } = useTranslation();
  const [length, setLength] = useState(PORTION);
  const isCut = text.length > length;
  return (
    <>
      <Text>{isCut ? `${cut(text, length)}… ` : text}</Text>
      {isCut && (
        <Text {...pressable(() => setLength(length + PORTION), 'button')} style={styles.more}>
          {t('components:Description.showMore')}
        </Text>
      )}
    </>
  );
}

/** Cuts no character in half. */
const cut = (text: string, length: number) =>
  text.length > length ? text.slice(0, length).replace(/[\uD800-\uDBFF]$/, '') : text;

const styles = StyleSheet.create({
  limited: { flexShrink: 1 },
  whole: { flexShrink: 1, minWidth: 'auto', minHeight: 'auto' },
  more: { textDecorationLine: 'underline' },
});
