/*
 * Shows the selected message and lets a permitted user confirm it while it is pending. The message
 * comes from the store's selection, not from the route, so it has to be selected before this
 * screen opens.
 */
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Card, Text } from '~/components';
import { ActionFooter } from '~/components/ActionFooter';
import { canPerformAction } from '~/core/permissions';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectMessage } from '~/models/people/notificationMessages';
import { useNavigation } from '~/routing/useNavigation';
import { EPERMISSION_LEVEL, EPERMISSIONS_MOBILE, NotificationMessageStatuses } from '~/schema';

/** A message from the office, with a button to confirm it. */
export function MessageScreen() {
  const { t } = useTranslation();
  const { goBack } = useNavigation();
  const message = useSelector((state: RootState) => selectMessage(state));
  const [isSaving, setSaving] = useState(false);
  const { confirmMessage, setSelected } = store.dispatch.notificationMessages;
  // The selection ends when the screen unmounts, so no message stays marked in a list. `void`
  // keeps the cleanup from returning the result of the dispatch.
  useEffect(() => () => void setSelected(''), [setSelected]);
  // Once the store's message is no longer pending, the whole footer goes, and its cancel button
  // with it.
  const canConfirm =
    message.Status === NotificationMessageStatuses.PENDING &&
    canPerformAction(EPERMISSIONS_MOBILE.MESSAGES, EPERMISSION_LEVEL.WRITE);

  async function confirm() {
    // The caught failure lets the next steps run in any case, so the button doesn't keep loading.
    setSaving(true);
    // If it fails, the user is told and can try again.
    await confirmMessage(message).catch(() => undefined);
    setSaving(false);
  }
  return (
    <View style={styles.screen}>
      <ScrollView contentContainerStyle={styles.content}>
        <Card dir="column" title={t('screens:NotificationMessages.message')}>
          <Text>{message.Message}</Text>
        </Card>
      </ScrollView>
      {canConfirm && (
        <ActionFooter
          onCancel={goBack}
          submitLabel={t('commons:confirm')}
          onSubmit={confirm}
          loading={isSaving}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  content: { padding: 10 },
});
