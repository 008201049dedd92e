/*
 * Shows the selected message and offers to confirm it. Two views of it work together: `found` is
 * what the store has now, and `message` is the last one that was really there. The text comes from
 * the kept copy, while the right to confirm depends on the current state.
 */
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Text } from '~/components';
import { ActionFooter } from '~/components/ActionFooter';
import { theme } from '~/components/theme';
import { canPerformAction } from '~/core/permissions';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectMessage } from '~/models/people/notificationMessages';
import { useNavigation } from '~/routing/useNavigation';
import { EPERMISSION_LEVEL, NotificationMessageStatuses } from '~/schema';

/** The opened message. Whoever may write messages confirms having read it. */
export function NotificationMessageScreen() {
  const { t } = useTranslation();
  const { addListener, goBack } = useNavigation();
  const { confirmMessage, setSelected } = store.dispatch.notificationMessages;
  const found = useSelector((state: RootState) => selectMessage(state));
  // A message that the office withdraws can still be read until its screen is left, but not confirmed.
  const [message, setMessage] = useState(found);
  // Setting state while drawing makes React draw again at once, before the children. The
  // comparison ends this after one round, and the check of the id keeps the old copy when nothing
  // is found.
  if (found.NotificationMessageId && found !== message) setMessage(found);
  const isConfirming = useSelector(
    ({ loading }: RootState) => loading.effects.notificationMessages.confirmMessage,
  );
  // Asks `found` and not the copy, which may still say PENDING after the message has gone.
  const isPending = found.Status === NotificationMessageStatuses.PENDING;
  // The permission is asked again at each change of the store, but only a different answer draws
  // the screen again.
  const canConfirm = useSelector(() => canPerformAction('MESSAGES', EPERMISSION_LEVEL.WRITE));
  // `addListener` returns its own unsubscribe function, which serves as the cleanup. Clearing the
  // selection empties `found`, yet the kept copy still shows the text while the screen goes away.
  useEffect(() => addListener('beforeRemove', () => setSelected('')), [addListener, setSelected]);
  return (
    <View style={styles.screen}>
      <ScrollView style={styles.sheet} contentContainerStyle={styles.content}>
        <View style={styles.frame}>
          <Text type="caption" color="grey700" style={styles.label}>
            {t('screens:NotificationMessages.message')}
          </Text>
          <Text type="body1">{message.Message}</Text>
        </View>
      </ScrollView>
      {isPending && canConfirm && (
        <ActionFooter
          onCancel={goBack}
          // The user is told if that fails, and the message stays pending.
          onSubmit={() => void confirmMessage(message).catch(() => undefined)}
          submitLabel={t('commons:confirm')}
          loading={isConfirming}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  sheet: { flex: 1, margin: 8, borderRadius: 4, backgroundColor: theme.colors.white },
  content: { padding: 16 },
  frame: {
    borderWidth: 1,
    borderColor: theme.colors.grey300,
    borderRadius: 4,
    padding: 16,
    backgroundColor: theme.colors.grey100,
  },
  /** Sits in the frame's upper border. */
  label: {
    position: 'absolute',
    top: -10,
    left: 10,
    paddingHorizontal: 4,
    backgroundColor: theme.colors.white,
  },
});
