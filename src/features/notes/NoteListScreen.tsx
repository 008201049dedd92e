/*
 * Lists the notes of one kind and opens them in the shared form. The same component serves two
 * routes, and the route's name decides the kind, which in turn supplies the selectors for notes,
 * labels and selection. A press passes the note's id and whether it can only be read on to the
 * form. The form sets the selected id in the store, and that comes back here as the highlighted
 * card.
 */
import { useRoute } from '@react-navigation/native';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Card, FLOAT_ROOM, FloatButton, Row, Tag, Text } from '~/components';
import type { ThemeColor } from '~/components/theme';
import { dateTime } from '~/core/dateTime';
import { getTranslationByDescription } from '~/core/labels';
import type { RootState } from '~/core/store';
import { List } from '~/headless/List';
import { selectUserName } from '~/models/people/users';
import type { ParamsOf } from '~/routing/RouteParams';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import { getNoteKind, type Note, type NoteKindName } from './kinds';

/** The order's comments, or its follow-up tasks. Each opens in the form. */
export function NoteListScreen() {
  const { name, params } = useRoute();
  // The route may have been opened without params, and then the list is not locked.
  const { isLocked = false } = (params ?? {}) as ParamsOf<'COMMENTS'>;
  // Every route name other than COMMENTS counts as the follow-up tasks, so a further route for
  // this screen needs its own case here.
  const kindName: NoteKindName = name === ERoute.COMMENTS ? 'comment' : 'followUpTask';
  const kind = getNoteKind(kindName);
  const { navigate } = useNavigation();
  // Called without arguments, as the plus button does, it opens an empty form that can be edited.
  // A note is read-only if the whole list is locked or if the note is foreign, so a foreign one
  // stays locked in an open list too.
  const open = (id?: string, isReadOnly = false) =>
    navigate(ERoute.CONTENT_FORM, { kind: kindName, id, isLocked: isReadOnly });
  const notes = useSelector(kind.select);
  const selectedId = useSelector(kind.selectSelected);
  return (
    <View style={styles.screen}>
      <List
        data={notes}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => (
          <NoteCard
            note={item}
            kind={kindName}
            isSelected={item.id === selectedId}
            onPress={() => open(item.id, isLocked || item.isForeign)}
          />
        )}
        contentContainerStyle={styles.list}
      />
      {!isLocked && <FloatButton icon="plus" onPress={() => open()} />}
    </View>
  );
}

/**
 * The card gets the name of the kind, not the kind itself, and looks up the labels on its own.
 */
interface NoteCardProps {
  note: Note;
  kind: NoteKindName;
  isSelected: boolean;
  onPress: () => void;
}

function NoteCard({ note: { type, text, author, time }, kind, isSelected, onPress }: NoteCardProps) {
  // The labels also cover types that the settings no longer offer, so old notes keep their tag. A
  // type without a name shows no tag at all.
  const label = getTranslationByDescription(useSelector(getNoteKind(kind).selectLabels)[type]?.Descriptions);
  const userName = useSelector((state: RootState) => selectUserName(state, author));
  // A type outside the table is shown in black on grey.
  const [color, background] = colours[type] ?? ['black', 'grey300'];
  return (
    <Card type="navigation" dir="column" focused={isSelected} onPress={onPress}>
      <Row justify="space-between" style={styles.top}>
        {!!label && (
          <Tag type="contained" color={color} background={background} style={styles.tag}>
            {label}
          </Tag>
        )}
        <Text type="body2" color="grey500" style={styles.author}>
          {[userName, dateTime(time).toDateFormat()].filter(Boolean).join(' - ')}
        </Text>
      </Row>
      <Text type="body2" numberOfLines={2}>
        {text}
      </Text>
    </Card>
  );
}

/** The colours of a type's name and of its background. */
const colours: Record<string, [ThemeColor, ThemeColor]> = {
  FOLLOW_UP_VISIT: ['purple500', 'purple500Transparent'],
  QUOTATION: ['lightBlue500', 'lightBlue500Transparent'],
  INTERNAL: ['purple500', 'purple500Transparent'],
  EXTERNAL: ['lightBlue500', 'lightBlue500Transparent'],
  UNKNOWN: ['white', 'transparent'],
};

/**
 * The top row wraps, and both the tag and the author may shrink, so that long names stay within a
 * narrow card.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  /** Leaves room to scroll the last note above the plus button. */
  list: { gap: 8, padding: 8, paddingBottom: FLOAT_ROOM },
  top: { flexWrap: 'wrap', gap: 8, marginBottom: 8 },
  tag: { flexShrink: 1 },
  author: { flexShrink: 1 },
});
