/*
 * Shows the title, counts and status of the open section, and lets the user switch to another.
 * Choosing one only reports its place in the list; the caller owns `page` and passes the new one
 * back. The header doubles as the anchor of the drop-down, which lists the sections with the same
 * summary.
 */
import { useRef, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { useTranslation } from '~/i18n';
import { createStylesheet, Icon, Pressable, Text } from '~/kit';
import type { ShownSection } from '~/models/smartForms/evaluate';
import { Counts } from '../Counts';
import { StatusTag } from '../StatusTag';
import { DropDown } from './DropDown';

interface Props {
  sections: ShownSection[];
  /** The place of the section that is open. */
  page: number;
  onChoose: (page: number) => void;
}

/** Shows how far the open section is. A press lists all sections. */
export function SectionPicker({ sections, page, onChoose }: Props) {
  const { t } = useTranslation('screens');
  const [isOpen, setOpen] = useState(false);
  const header = useRef<View>(null);
  const section = sections[page];
  // Covers an empty list and a page beyond its end, such as page 2 of two sections, as places
  // count from 0. The hooks have to stay above this return.
  if (!section) return null;
  // With a single section there is nothing to choose, so the header is neither pressable nor
  // marked with an arrow.
  if (sections.length === 1)
    return (
      <View style={styles.header}>
        <Summary section={section} />
      </View>
    );
  return (
    <View ref={header}>
      <Pressable aria-expanded={isOpen} onPress={() => setOpen(!isOpen)} style={styles.header}>
        {isOpen ? (
          <Text typography="h6" style={styles.texts}>
            {t('SmartForm.selectSection')}
          </Text>
        ) : (
          <Summary section={section} />
        )}
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} />
      </Pressable>
      <DropDown anchorRef={header} isOpen={isOpen} onClose={() => setOpen(false)} isDimmed>
        <ScrollView>
          {sections.map((other, index) => (
            <Pressable
              key={other.id}
              aria-current={other === section}
              onPress={() => {
                // Closes the list itself, since DropDown only reports presses outside and Escape.
                setOpen(false);
                // The index belongs to `sections` as given, so the list must not be filtered or
                // sorted here without mapping it back.
                onChoose(index);
              }}
              style={[styles.header, other === section && styles.current]}
            >
              <Summary section={other} />
            </Pressable>
          ))}
        </ScrollView>
      </DropDown>
    </View>
  );
}

/**
 * Expects to lie in a row: the texts take the free width and push the status to the end, and a
 * long title is cut after one line.
 */
const Summary = ({ section }: { section: ShownSection }) => (
  <>
    <View style={styles.texts}>
      <Text typography="h7" numberOfLines={1}>
        {section.title}
      </Text>
      <Counts of={section} />
    </View>
    <StatusTag status={section.status} />
  </>
);

/**
 * `current` has to follow `header` in a style list, because its grey replaces the white
 * background.
 */
const styles = createStylesheet(({ colors, spacing }) => ({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.lg,
    minHeight: 56,
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.m,
    borderBottomWidth: 1,
    borderColor: colors.grey300,
    backgroundColor: colors.white,
  },
  current: { backgroundColor: colors.grey100 },
  texts: { flex: 1 },
}));
