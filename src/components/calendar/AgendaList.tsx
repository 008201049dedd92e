import { memo, type ReactNode, type Ref, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { ScrollView, type ScrollViewProps, View } from 'react-native';
import { findInSight, useScrollPlace } from '~/device/scrollPlace';
import { CardBoundary } from '../PartBoundary';
import { setTestID, testIds } from '../testIds';

interface AgendaSection<Item> {
  /** The key of the day, such as "2026-03-31". */
  title: string;
  data: Item[];
}

export interface AgendaListProps<Item> extends Omit<ScrollViewProps, 'children'> {
  items: AgendaSection<Item>[];
  renderItem: (entry: { item: Item; index: number; section: AgendaSection<Item> }) => ReactNode;
  renderSectionHeader: (title: string) => ReactNode;
}

/** So many entries are drawn at first, and half as many more each time until they fill the screen. */
const FIRST = 4;

/** So many entries follow at a time. A cheap phone takes some 4 ms for each, and answers no press meanwhile. */
const BATCH = 12;

/** About the height of an entry that isn't drawn yet. */
const HEIGHT = 120;

/** Entries by day. The list scrolls to `day` when that changes, and when entries of that day appear. */
export function AgendaList<Item>({ day, ...props }: AgendaListProps<Item> & { day: string }) {
  const { items, renderItem, renderSectionHeader, ...rest } = props;
  const list = useRef<ScrollView>(null);
  const wanted = useRef<View>(null);
  const month = day.slice(0, 7);
  const [{ limit, drawnMonth }, setDrawn] = useState({ limit: FIRST, drawnMonth: month });
  if (drawnMonth !== month) setDrawn({ limit: FIRST, drawnMonth: month });
  const reachedMonth = useRef('');
  const goTo = useScrollPlace(list);

  // The wanted day is drawn first, then the days after it, and those before it come last.
  const place = items.findIndex(({ title }) => title === day);
  const start = Math.max(place, 0);
  const drawn = new Set<AgendaSection<Item>>();
  let count = 0;
  for (const section of [...items.slice(start), ...items.slice(0, start).reverse()]) {
    if (count < limit) drawn.add(section);
    count += section.data.length;
  }
  const isFound = place >= 0;

  useLayoutEffect(() => {
    if (count <= limit) return;
    const inSight = findInSight(list.current, wanted.current);
    if (items.some((section, place) => !drawn.has(section) && inSight.includes(place)))
      setDrawn({ limit: Math.ceil(limit * 1.5), drawnMonth: month });
  });

  useEffect(() => {
    if (count <= limit) return;
    const timer = setTimeout(() => setDrawn({ limit: limit + BATCH, drawnMonth: month }));
    return () => clearTimeout(timer);
  }, [count, limit, month]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another day is another place
  useEffect(() => {
    if (!wanted.current) return;
    goTo(wanted.current, reachedMonth.current === month);
    reachedMonth.current = month;
  }, [day, isFound]);

  return (
    <ScrollView {...rest} {...setTestID(testIds.calendar.agendaList)} tabIndex={0} ref={list}>
      {items.map(section => (
        <Day
          key={section.title}
          ref={section.title === day ? wanted : undefined}
          section={section}
          isDrawn={drawn.has(section)}
          renderItem={renderItem as DayProps['renderItem']}
          renderSectionHeader={renderSectionHeader}
        />
      ))}
    </ScrollView>
  );
}

interface DayProps extends Pick<AgendaListProps<unknown>, 'renderItem' | 'renderSectionHeader'> {
  ref?: Ref<View>;
  section: AgendaSection<unknown>;
  isDrawn: boolean;
}

/** A day isn't drawn again when others follow. */
const Day = memo(({ ref, section, isDrawn, renderItem, renderSectionHeader }: DayProps) => (
  <View ref={ref} style={!isDrawn && { height: section.data.length * HEIGHT }}>
    {isDrawn && renderSectionHeader(section.title)}
    {isDrawn &&
      section.data.map((item, index) => (
        <CardBoundary key={index.toString()} getName={() => `entry ${index + 1} of ${section.title}`}>
          {renderItem({ item, index, section })}
        </CardBoundary>
      ))}
  </View>
));
