import { type ReactNode, useEffect, useRef, useState } from 'react';
import { ScrollView, type ScrollViewProps, View } from 'react-native';
import { setTestID, testIds } from '../testIds';

export interface AgendaSection<Item> {
  /** The key of the day, such as "2026-03-31". */
  title: string;
  data: Item[];
}

export interface AgendaListProps<Item> extends Omit<ScrollViewProps, 'children'> {
  items: AgendaSection<Item>[];
  renderItem: (entry: { item: Item; index: number; section: AgendaSection<Item> }) => ReactNode;
  renderSectionHeader: (title: string) => ReactNode;
}

/** So many entries are drawn at a time, for a long list not to block the screen. */
const BATCH = 90;

/** Entries by day. The list scrolls to `day` when that changes, and when entries of that day appear. */
export function AgendaList<Item>({ day, ...props }: AgendaListProps<Item> & { day: string }) {
  const { items, renderItem, renderSectionHeader, ...rest } = props;
  const list = useRef<ScrollView>(null);
  const wanted = useRef<View>(null);
  const reached = useRef<typeof items>(undefined);
  const [limit, setLimit] = useState(BATCH);

  let count = 0;
  const drawn = items.filter(({ data }) => {
    const isNext = count < limit;
    count += data.length;
    return isNext;
  });
  const isDrawn = drawn.some(({ title }) => title === day);

  useEffect(() => {
    if (count <= limit) return;
    const timer = setTimeout(() => setLimit(limit + BATCH));
    return () => clearTimeout(timer);
  }, [count, limit]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another day is another place
  useEffect(() => {
    const content: View | undefined = list.current?.getInnerViewNode();
    if (!isDrawn || !content) return;
    // New entries may still grow. The browser keeps the place of a list while that happens, but not that of a moving one.
    const animated = reached.current === items;
    reached.current = items;
    wanted.current?.measureLayout(content, (_, y) => list.current?.scrollTo({ y, animated }));
  }, [day, isDrawn]);

  return (
    <ScrollView {...rest} {...setTestID(testIds.calendar.agendaList)} tabIndex={0} ref={list}>
      {drawn.map(section => (
        <View key={section.title} ref={section.title === day ? wanted : undefined}>
          {renderSectionHeader(section.title)}
          {section.data.map((item, index) => renderItem({ item, index, section }))}
        </View>
      ))}
    </ScrollView>
  );
}
