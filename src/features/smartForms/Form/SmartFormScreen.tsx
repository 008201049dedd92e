/*
 * Opens the smart form entry named by the route and lets the user answer it section by section.
 * The outer component reads the entry from the store and turns it into an opened form, with a
 * spinner or an error text until then; the inner one mounts only when that has succeeded. An
 * answer goes from a question card to the saved form's change function, comes back as new content,
 * and is evaluated again into the sections and questions to show.
 */
import { useEffect, useMemo, useRef, useState } from 'react';
import { View } from 'react-native';
import { KeyboardInsetScrollView } from '~/components/KeyboardScrollView';
import { store } from '~/core/store';
import { usePartFocus } from '~/device/focus/partFocus';
import { useAsyncEffect } from '~/hooks/useAsyncEffect';
import { useTranslation } from '~/i18n';
import { ActivityIndicator, Button, createStylesheet, Footer, Text } from '~/kit';
import { evaluate } from '~/models/smartForms/evaluate';
import { selectEntry } from '~/models/smartForms/smartForm';
import { type OpenedForm, openForm } from '~/models/smartForms/writeForm';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute, type SMARTFORM_TYPES } from '~/schema';
import { QuestionCard } from './QuestionCard';
import { SectionPicker } from './SectionPicker';
import { SmartFormHeader } from './SmartFormHeader';
import { useSavedForm } from './useSavedForm';

/** A smart form, one section at a time. It is read once, so that a reload never changes what the user sees. */
export function SmartFormScreen() {
  const { t } = useTranslation('screens');
  const { smartFormDataId: id = '', mode } = useRouteParams(ERoute.SMARTFROM);
  const { data, error } = useAsyncEffect(() => openEntry(id, mode), undefined, [id]);
  // The list marks the card whose id is selected here. When the id changes, the clean-up of the
  // old effect runs before the new one, so the new id is what remains in the store.
  useEffect(() => {
    const { setSelected } = store.dispatch.smartForm;
    setSelected(id);
    return () => void setSelected('');
  }, [id]);
  // The hook for the saved form takes its content and functions from the first render only. The
  // key makes another id mount afresh instead of keeping the answers of the form before.
  if (data) return <Form key={id} opened={data} />;
  return (
    <View style={styles.center}>{error ? <Text>{t('Error.description')}</Text> : <ActivityIndicator />}</View>
  );
}

async function openEntry(id: string, mode?: SMARTFORM_TYPES) {
  const state = store.getState();
  const entry = selectEntry(state, id, mode);
  // The rejection reaches the screen as its error, which puts the text in place of the spinner.
  if (!entry) throw new Error(`The order has no smart form ${id}.`);
  return openForm(entry, state);
}

function Form({ opened }: { opened: OpenedForm }) {
  const { t } = useTranslation('screens');
  // Without the parameter a form can be edited, while the list treats a missing one as locked and
  // passes its own value on.
  const { isLocked = false } = useRouteParams(ERoute.SMARTFROM);
  const saved = useSavedForm(opened);
  const { answers, pictures } = saved.content;
  const shown = useMemo(() => evaluate(opened.form, answers), [opened.form, answers]);
  const { sections } = shown;
  // An answer can show or hide the sections before this one.
  const [open, setOpen] = useState({ id: sections[0]?.id, page: 0 });
  // The id wins over the number, so a section that appears earlier doesn't move the user. If the
  // open section itself disappears, the number counts, cut to the last section: on page 2 of three
  // sections, with two left, findIndex gives -1 and the page becomes min(2, 1) = 1. With no
  // sections at all the page is -1 and the section undefined, hence the optional access below.
  const place = sections.findIndex(({ id }) => id === open.id);
  const page = place < 0 ? Math.min(open.page, sections.length - 1) : place;
  const section = sections[page];
  const part = useRef<View>(null);
  usePartFocus(part, section?.id);
  const turnTo = (page: number) => setOpen({ id: sections[page]?.id, page });
  return (
    <View style={styles.screen}>
      <SmartFormHeader title={opened.form.title} shown={shown} saved={saved} isLocked={isLocked} />
      <SectionPicker sections={sections} page={page} onChoose={turnTo} />
      <View ref={part} role="group" aria-label={section?.title} tabIndex={-1} style={styles.section}>
        <KeyboardInsetScrollView
          key={section?.id}
          style={styles.screen}
          contentContainerStyle={styles.questions}
        >
          {section?.questions.map(question => (
            <QuestionCard
              key={question.id}
              formId={opened.id}
              question={question}
              answer={answers[question.id]}
              picture={pictures[question.id]}
              isLocked={isLocked || saved.isSubmitted || saved.isSubmitting}
              onChange={saved.change}
            />
          ))}
        </KeyboardInsetScrollView>
      </View>
      {sections.length > 1 && (
        <Footer spacing="space-between">
          <Button icon="arrow-back" reverse disabled={page < 1} onPress={() => turnTo(page - 1)}>
            {t('SmartForm.previous')}
          </Button>
          <Button icon="arrow-forward" disabled={page > sections.length - 2} onPress={() => turnTo(page + 1)}>
            {t('SmartForm.next')}
          </Button>
        </Footer>
      )}
    </View>
  );
}

const styles = createStylesheet(({ spacing }) => ({
  screen: { flex: 1 },
  section: { flex: 1, outlineWidth: 0 },
  center: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: spacing.xl },
  questions: { gap: spacing.m, padding: spacing.m },
}));
