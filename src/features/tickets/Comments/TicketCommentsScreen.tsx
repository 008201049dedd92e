import { useRef, useState } from 'react';
import { type FlatList, Image, ScrollView, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { images } from '~/assets/images';
import { Button, RoundButton, Row, SplitButton, Text } from '~/components';
import { FormInputs, useUnsavedInput } from '~/components/form';
import { theme } from '~/components/theme';
import { dateTime } from '~/core/dateTime';
import { ask } from '~/core/questions';
import { type RootState, store } from '~/core/store';
import { List } from '~/headless/List';
import { useTranslation } from '~/i18n';
import { selectTicketComments } from '~/models/orders/comments';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';

const { TextArea } = FormInputs;

/** How far the user has to scroll up until a button leads back to the newest comment. */
const FAR = 100;

type Message = ReturnType<typeof selectTicketComments>[number];

/** What colleagues say about the open ticket. The newest comment stands next to the input. */
export function TicketCommentsScreen() {
  const { t } = useTranslation('screens:Ticket');
  const { isLocked = false } = useRouteParams(ERoute.TICKET_COMMENT_LIST);
  const ticketId = useSelector(({ ticket }: RootState) => ticket.selectedId);
  const messages = useSelector((state: RootState) => selectTicketComments(state, ticketId));
  /** What was typed and isn't stored yet, by the id of the edited comment. A new comment has none. */
  const [typed, setTyped] = useState<Record<string, string>>({});
  const [editedId, setEditedId] = useState('');
  const text = typed[editedId] ?? messages.find(({ _id }) => _id === editedId)?.text ?? '';
  const [isSaving, setSaving] = useState(false);
  const list = useRef<FlatList<Message>>(null);
  const [isScrolled, setScrolled] = useState(false);
  useUnsavedInput(Object.values(typed).some(text => text.trim()));

  /** Drops what was typed for this comment. After an edit, the new comment comes back. */
  function finish(id: string) {
    setTyped(({ [id]: _done, ...others }) => others);
    setEditedId(shown => (shown === id ? '' : shown));
  }
  async function save() {
    setSaving(true);
    try {
      const comment = text.trim();
      await store.dispatch.comments.addTicketComment({ comment, commentId: editedId || undefined });
      finish(editedId);
    } catch {
      // The user has been told, and the text stays.
    } finally {
      setSaving(false);
    }
  }
  async function remove(id: string) {
    const yes = { text: t('commons:delete'), color: 'error' };
    if (!(await ask(t('comment.deleteComment'), t('comment.areYouSureToDelete'), yes))) return;
    try {
      await store.dispatch.comments.removeTicketComment(id);
      finish(id);
    } catch {
      // The user has been told, and the comment stays.
    }
  }
  return (
    <View style={styles.screen}>
      {messages.length ? (
        <View style={styles.comments}>
          <List
            ref={list}
            inverted
            onScroll={({ nativeEvent }) => setScrolled(nativeEvent.contentOffset.y > FAR)}
            scrollEventThrottle={100}
            data={messages}
            extraData={editedId}
            keyExtractor={({ _id }) => _id}
            renderItem={({ item }) => (
              <Bubble
                message={item}
                isEdited={item._id === editedId || item._id in typed}
                isLocked={isLocked}
                onEdit={() => setEditedId(item._id)}
                onRemove={() => remove(item._id)}
              />
            )}
            contentContainerStyle={styles.list}
          />
          {isScrolled && (
            <View style={styles.newest}>
              <RoundButton
                icon="chevron-down"
                size={44}
                iconSize={28}
                aria-label={t('comment.newest')}
                onPress={() => list.current?.scrollToOffset({ offset: 0 })}
              />
            </View>
          )}
        </View>
      ) : (
        <ScrollView contentContainerStyle={styles.empty}>
          <Image aria-hidden source={images.noteIllustration} resizeMode="contain" style={styles.picture} />
          <Text type="h6" align="center">
            {t('comment.noData')}
          </Text>
          <Text color="grey700" align="center">
            {t('comment.noCommentsDescription')}
          </Text>
        </ScrollView>
      )}
      {!isLocked && (
        <View style={styles.input}>
          <TextArea
            isCompact
            label={t('comment.writeComment')}
            value={text}
            onChange={text => setTyped(typed => ({ ...typed, [editedId]: text }))}
            disabled={isSaving}
          />
          <Row justify="flex-end" style={styles.buttons}>
            {!!editedId && (
              <Button type="outlined" label={t('commons:cancel')} onPress={() => finish(editedId)} />
            )}
            <Button
              // The new comment has a button of its own, which the second press on "Save" doesn't reach.
              key={editedId}
              label={editedId ? t('commons:save') : t('comment.addComment')}
              disabled={!text.trim()}
              loading={isSaving}
              onPress={save}
            />
          </Row>
        </View>
      )}
    </View>
  );
}

interface BubbleProps {
  message: Message;
  isEdited: boolean;
  isLocked: boolean;
  onEdit: () => void;
  onRemove: () => void;
}

/** One comment. The user can change only those of their own. */
function Bubble({ message: { text, user, createdAt }, isEdited, isLocked, onEdit, onRemove }: BubbleProps) {
  const { t } = useTranslation('commons');
  const isOwn = useSelector(({ app }: RootState) => app.user.Email === user._id);
  return (
    <View style={styles.message}>
      <Row style={[styles.head, !isOwn && styles.mirrored]}>
        {!!user.avatar && <Image source={{ uri: user.avatar }} style={styles.avatar} />}
        <View style={styles.author}>
          <Text type="body2" align={isOwn ? 'left' : 'right'}>
            {user.name}
          </Text>
          <Text type="caption" color="grey700" align={isOwn ? 'left' : 'right'}>
            {dateTime(createdAt).format('MMM D, YYYY')}
          </Text>
        </View>
        {isOwn && !isLocked && (
          <SplitButton
            options={[
              { label: t('edit'), onPress: onEdit },
              { label: t('delete'), onPress: onRemove },
            ]}
          />
        )}
      </Row>
      <View style={[styles.bubble, isEdited && styles.edited]}>
        <Text type="body2">{text}</Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  comments: { flex: 1 },
  /** In the middle, so that it covers no menu of a comment. */
  newest: { position: 'absolute', bottom: 10, alignSelf: 'center' },
  // The list is inverted, so its end is at the top, where a few comments begin.
  list: { flexGrow: 1, justifyContent: 'flex-end', gap: 16, padding: 10 },
  empty: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: 8, padding: 24 },
  picture: { width: 144, height: 144 },
  message: { gap: 6 },
  head: { gap: 10 },
  mirrored: { flexDirection: 'row-reverse' },
  avatar: { width: 32, height: 32, borderRadius: 16 },
  author: { flex: 1 },
  bubble: {
    padding: 12,
    borderWidth: 1,
    borderColor: theme.colors.grey300,
    borderRadius: 8,
    backgroundColor: theme.colors.white,
  },
  edited: { borderColor: theme.colors.lightInfoMain },
  input: { gap: 10, padding: 10, backgroundColor: theme.colors.white },
  buttons: { gap: 12 },
});
