/*
 * Lists the entries of one kind as cards that open the editor, with a button to add another. The
 * ticket's form comes in through the route params and is handed on to the editor, so both screens
 * work on the same values and no result has to be passed back. Watching the form is what brings a
 * saved or removed entry into view here.
 */
import { useLayoutEffect } from 'react';
import { useWatch } from 'react-hook-form';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Card, FLOAT_ROOM, FloatButton, Text } from '~/components';
import { FieldRow } from '~/components/FieldRow';
import type { RootState } from '~/core/store';
import { useIsTablet } from '~/hooks/useIsTablet';
import { useTranslation } from '~/i18n';
import type { TicketCodes } from '~/models/tickets/ticketCodes';
import type { CodeValue, ItemEntry, TicketForm } from '~/models/tickets/ticketFields';
import { selectTicketSettings } from '~/models/tickets/ticketSettings';
import type { ParamsOf } from '~/routing/RouteParams';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { useTicketCodes } from '../useTicketCodes';
import {
  type Entry,
  type EntryField,
  getCodeText,
  getEntryFields,
  getItemText,
  isCode,
  modes,
  toName,
} from './entries';

/** The items, tasks or actions of a ticket. They are values of its form, and stored with it. */
export function TicketSubItemListScreen() {
  // Without the form there is nothing to list, and the hooks of the list couldn't watch it.
  const params = useRouteParams(ERoute.TICKET_ITEM_LIST);
  return params.methods ? <SubItemList {...params} methods={params.methods} /> : null;
}

type SubItemListProps = ParamsOf<'TICKET_ITEM_LIST'> & { methods: TicketForm };

function SubItemList({ methods, type = 'Item', isLocked = false, creationType }: SubItemListProps) {
  const { t } = useTranslation('screens:Ticket');
  const navigation = useNavigation();
  const isModal = useIsTablet();
  const { control } = methods;
  const mode = modes[type];
  const title = t(titles[mode]);
  useLayoutEffect(() => navigation.setOptions({ title }), [navigation, title]);
  const entries = useWatch({ control, name: mode }) as Entry[];
  // Watched in each mode, because a task shows the text of the item it links to.
  const items = useWatch({ control, name: 'Items' });
  const ticketType = useWatch({ control, name: 'TicketType' });
  const settings = useSelector((state: RootState) => selectTicketSettings(state, ticketType, creationType));
  const codes = useTicketCodes(control, creationType);
  const fields = getEntryFields(settings, mode);
  // `index` counts the hidden entries too. With three entries of which the second is deleted, the
  // cards open 0 and 2, and the plus button opens 3, where the editor finds nothing and appends.
  const open = (index: number) =>
    navigation.navigate(ERoute.TICKET_ITEM_EDIT, { isModal, methods, type, creationType, index });
  // `every` also holds for an empty list, so the hint appears both without entries and when all of
  // them are deleted.
  return (
    <View style={styles.screen}>
      <ScrollView contentContainerStyle={styles.list}>
        {entries.map(
          (entry, index) =>
            !entry.IsDeleted && (
              <Card
                // biome-ignore lint/suspicious/noArrayIndexKey: an entry is known by its place in the form
                key={index}
                type="navigation"
                icon="format-list-bulleted"
                dir="column"
                title={t(`item.${type}`)}
                disabled={isLocked}
                onPress={() => open(index)}
              >
                <EntryRows entry={entry} fields={fields} items={items} codes={codes} />
              </Card>
            ),
        )}
        {entries.every(({ IsDeleted }) => IsDeleted) && (
          <Text color="grey700" align="center" style={styles.empty}>
            {t('commons:noData')}
          </Text>
        )}
      </ScrollView>
      {!isLocked && <FloatButton icon="plus" onPress={() => open(entries.length)} />}
    </View>
  );
}

/**
 * Keyed like the lists in the form, since the editor looks up its title here too.
 */
export const titles = {
  Items: 'items.navHeader',
  Tasks: 'tasks.navHeader',
  Actions: 'actions.navHeader',
} as const;

interface EntryRowsProps {
  entry: Entry;
  fields: EntryField[];
  items: ItemEntry[];
  codes: TicketCodes;
}

function EntryRows({ entry, fields, items, codes }: EntryRowsProps) {
  const { t } = useTranslation('screens:Ticket');
  const getText = (key: string) => {
    const value = entry[toName(key)];
    if (isCode(key, codes)) return getCodeText(codes[key], value as CodeValue | undefined);
    // A missing value becomes '' and not "undefined", while 0 becomes "0" and keeps its row.
    if (key !== 'Tasks.ItemId') return String(value ?? '');
    // Without the check for a value, a task with an empty link would match an item whose id is
    // empty.
    const item = items.find(({ ItemId }) => !!value && ItemId === value);
    return item ? getItemText(item, codes) : '';
  };
  // A field with an empty text gets no row, so a link to an item that isn't found shows nothing.
  return fields.map(({ Key }) => {
    const text = getText(Key);
    return !!text && <FieldRow key={Key} field={t(`fields.${Key}` as 'fields.Items.Part')} value={text} />;
  });
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  list: { gap: 8, padding: 8, paddingBottom: FLOAT_ROOM },
  empty: { paddingVertical: 40 },
});
