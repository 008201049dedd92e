/*
 * Shows the filter bar in three states, and a list of filter sections that can be used. Each Bar
 * calls useFilters with its own props and hands the resulting control to Filter. The sections are
 * controlled from here: FiltersList reports a change, the new selection is kept as state and goes
 * back down as selected.
 */
import { useState } from 'react';
import { Filter, FiltersList, useFilters, View } from '~/kit';
import { Example } from '../Example';

const press = () => undefined;
const sorts = [
  { label: 'Priority', value: 'PriorityId' },
  { label: 'Planned start date', value: 'PlannedStartDate' },
];
/**
 * The sections differ in type, and the last has no entries. PAUSED has a value but no label, so
 * the list has to cope with that too. Without "as const" the types would widen to string.
 */
const sections = [
  {
    title: 'Status',
    sectionKey: 'Status',
    data: [
      { label: 'Accepted', value: 'ACCEPTED' },
      { label: 'Started', value: 'STARTED' },
      { value: 'PAUSED' },
    ],
  },
  {
    title: 'Planned start',
    sectionKey: 'StartDate',
    type: 'radioGroup' as const,
    data: [
      { label: 'Week', value: 'WEEK' },
      { label: '2 weeks', value: '2_WEEKS' },
      { label: 'Month', value: 'MONTH' },
    ],
  },
  {
    title: 'Storage location',
    sectionKey: 'Storage',
    type: 'dropbox' as const,
    subTitle: 'Where the part lies',
    data: [
      { label: 'Van', value: 'VAN' },
      { label: 'Central store', value: 'CENTRAL' },
    ],
  },
  { title: 'Order type', sectionKey: 'OrderType', subTitle: 'No order types', data: [] },
];

function Bar(props: Parameters<typeof useFilters>[0]) {
  const { control } = useFilters(props);
  return (
    <Filter
      control={control}
      data={sorts}
      prefix="Sort by:"
      placeholder="Search..."
      onScanPress={press}
      onFilterPress={press}
    />
  );
}

export default function Filters() {
  // Keyed by sectionKey. Status holds an array and StartDate a single string, hence the unknown
  // values. A change replaces the value of its own section only: StartDate with MONTH leaves
  // Status at ['STARTED'].
  const [selected, setSelected] = useState<Record<string, unknown>>({
    Status: ['STARTED'],
    StartDate: 'WEEK',
  });
  return (
    <>
      <Example of="Bar, searching and sorting">
        <Bar />
        <Bar search="Pump" filters={12} sort="PriorityId" />
        <Bar stage="sort" sort="PriorityId" orderBy="desc" />
      </Example>
      <Example of="Sections">
        <View style={{ backgroundColor: 'white' }}>
          <FiltersList
            sections={sections}
            selected={selected}
            onChange={({ sectionKey, value }) => setSelected({ ...selected, [sectionKey]: value })}
          />
        </View>
      </Example>
    </>
  );
}
