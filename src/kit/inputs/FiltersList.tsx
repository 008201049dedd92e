/*
 * Draws a list of filter sections, each with an optional heading and the input that its `type`
 * asks for: pills, a drop-down list or checkboxes. No choice is kept here. The values come down
 * from `selected` by `sectionKey`, and a change goes up as the key with the new value of that one
 * section, so the caller has to merge it and pass the selection back.
 */
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { List } from '~/headless/List';
import { SectionType } from '~/schema';
import { Text } from '../primitives/Text';
import { createStylesheet, spacing } from '../theme';
import { Checkbox } from './Checkbox';
import { Picker } from './Picker';
import { Radio } from './Radio';

export interface FilterSection {
  title: string;
  sectionKey: string;
  data: { label?: string; value: unknown }[];
  /** Checkboxes by default. */
  type?: SectionType;
  subTitle?: string;
}

/** The chosen values by section: a list, or one value for a radio group. */
type Selection = Record<string, unknown>;

/**
 * A missing selection, a missing key and `null` give an empty list, while 0, false and '' are
 * kept.
 */
const getSectionSelection = (sectionKey: string, selection?: Selection) => selection?.[sectionKey] ?? [];

interface Props {
  sections: FilterSection[];
  numberColumns?: number;
  selected?: Selection;
  onChange: (choice: { sectionKey: string; value: unknown }) => void;
  style?: StyleProp<ViewStyle>;
}

export function FiltersList({ sections, numberColumns = 0, selected, onChange, style }: Props) {
  // The default of 0 becomes one column. The number is also the list's key, so another number
  // mounts a new list; React Native's FlatList can't change its columns while mounted.
  const columns = Math.max(numberColumns, 1);
  // The choices aren't part of `data`, so `extraData` tells the list to draw its rows again when
  // they change. The index in the row keys keeps sections apart that are otherwise alike.
  return (
    <List
      key={columns}
      numColumns={columns}
      data={sections}
      extraData={selected}
      keyExtractor={({ title, data, sectionKey }, index) => [title, data.length, sectionKey, index].join('~')}
      renderItem={({ item }) => (
        <Section
          section={item}
          value={getSectionSelection(item.sectionKey, selected)}
          onChange={value => onChange({ sectionKey: item.sectionKey, value })}
        />
      )}
      style={style}
    />
  );
}

interface SectionProps {
  section: FilterSection;
  value: unknown;
  onChange: (value: unknown) => void;
}

const Section = ({ section, value, onChange }: SectionProps) => (
  <View style={styles.section}>
    {!!section.title && (
      <Text typography="h6" role="heading">
        {section.title}
      </Text>
    )}
    <SectionInput section={section} value={value} onChange={onChange} />
  </View>
);

function SectionInput({ section: { title, type, data, subTitle }, value, onChange }: SectionProps) {
  // Accepts both forms of a value: 'a' becomes ['a'], and ['a'] stays as it is.
  const chosen = [value].flat();
  // `Radio` compares by `===` with this text, so the options need strings as values: ['a'] gives
  // 'a', and an empty list gives ''.
  if (type === SectionType.radioGroup)
    return (
      <Radio
        aria-label={title}
        radioGroup
        direction="row"
        options={data}
        value={chosen.join(',')}
        onChange={onChange}
      />
    );
  // The picker handles a bare value but the section a list, so a choice of 'a' goes up as ['a'].
  // The radio group above reports it bare.
  if (type === SectionType.dropbox)
    return (
      <>
        <Text typography="caption">{subTitle}</Text>
        <Picker
          autoClose
          aria-label={title}
          data={data}
          value={chosen[0] ?? ''}
          onChange={choice => onChange([choice])}
        />
      </>
    );
  // Sections without a `type` end here too. The subtitle shows only when there are no options.
  return (
    <>
      {!data.length && <Text typography="caption">{subTitle}</Text>}
      <Checkbox aria-label={title} options={data} value={chosen} onChange={onChange} />
    </>
  );
}

const styles = createStylesheet(() => ({
  section: { flex: 1, gap: spacing.m, paddingHorizontal: spacing.xl, paddingVertical: spacing.m },
}));
