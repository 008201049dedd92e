/*
 * Shows one of the store's app errors as a card with a title and a message, and nothing if there
 * are none. With several errors, two arrows move through them. The screen holds only the chosen
 * position, the errors themselves come from the store and can change while it is open.
 */
import { useState } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Icon, Row, Text } from '~/components';
import { theme } from '~/components/theme';
import { store } from '~/core/store';
import { type TextKey, useTranslation } from '~/i18n';

/** Shows why the app can't be used, one error at a time. The header above it still allows a sync and a logout. */
export function AppErrorScreen() {
  const { t } = useTranslation();
  const errors = useSelector(store.select.appError.selectErrors);
  const [chosen, setChosen] = useState(0);
  // The list can shrink while a later error is shown: with position 2 and two errors left, the
  // index becomes 1. An empty list gives -1, which finds no error.
  const index = Math.min(chosen, errors.length - 1);
  const error = errors[index];
  if (!error) return null;

  // The key is put together at run time, hence the cast. Each error key needs both texts in the
  // translations.
  const text = (part: 'title' | 'message') => t(`appError:${error.key}.${part}` as TextKey);
  // Gives false for a single error, so no arrow is drawn. At either end there is no error at the
  // next position, and the arrow is pale and disabled.
  const turn = (icon: 'chevron-left' | 'chevron-right', label: string, next: number) =>
    errors.length > 1 && (
      <Pressable
        role="button"
        aria-label={label}
        disabled={!errors[next]}
        onPress={() => setChosen(next)}
        style={styles.turn}
      >
        <Icon name={icon} size={30} color={errors[next] ? 'grey500' : 'grey100'} />
      </Pressable>
    );
  return (
    <View role="main" style={styles.backdrop}>
      <View style={styles.card}>
        <Row style={styles.top}>
          {turn('chevron-left', t('commons:previous'), index - 1)}
          <Text role="heading" color="red500" align="center" style={styles.title}>
            {text('title')}
          </Text>
          {turn('chevron-right', t('commons:next'), index + 1)}
        </Row>
        <ScrollView contentContainerStyle={styles.message}>
          <Text align="center">{text('message')}</Text>
        </ScrollView>
      </View>
    </View>
  );
}

/**
 * The message grows to fill the card, which centres a short text, while a long one scrolls.
 */
const styles = StyleSheet.create({
  backdrop: { flex: 1, padding: 10, backgroundColor: 'rgba(0, 0, 0, 0.5)' },
  card: { flex: 1, borderRadius: 6, backgroundColor: theme.colors.white },
  top: { height: 50 },
  turn: { alignItems: 'center', justifyContent: 'center', width: 50, height: 50 },
  title: { flex: 1 },
  message: { flexGrow: 1, justifyContent: 'center', padding: 20 },
});
