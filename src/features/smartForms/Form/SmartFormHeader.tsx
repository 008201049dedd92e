/*
 * Heads a form with its title and progress, and offers what can be done with it: save and submit
 * while it is open, or continue once it is submitted. Storing itself is left to `saved`; this
 * component runs that work, shows it as busy and reports how it ended. A `callback` in the route
 * makes the form a step of something else, which goes on after submitting.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { logFailure } from '~/core/log';
import { report } from '~/core/report';
import { revealInvalid } from '~/device/focus/fields';
import { useIsTablet } from '~/hooks/useIsTablet';
import { useTranslation } from '~/i18n';
import { Button, createStylesheet, Text } from '~/kit';
import type { ShownForm } from '~/models/smartForms/evaluate';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute, SmartFormStates } from '~/schema';
import { StatusTag } from '../StatusTag';
import { SaveSubmitMenuButton } from './SaveSubmitMenuButton';
import type { useSavedForm } from './useSavedForm';

interface Props {
  title: string;
  shown: ShownForm;
  saved: ReturnType<typeof useSavedForm>;
  isLocked: boolean;
}

export function SmartFormHeader({ title, shown, saved, isLocked }: Props) {
  const { t } = useTranslation();
  const { callback } = useRouteParams(ERoute.SMARTFROM);
  const isTablet = useIsTablet();
  const [isBusy, setBusy] = useState(false);
  /** What the last press of "Save" has saved. */
  const [savedContent, setSavedContent] = useState(saved.content);

  /** Where a form has failed to be stored, the user has been told, and can try again. */
  async function run(work: () => Promise<unknown>) {
    setBusy(true);
    // The failure is caught here, so the line below also runs after failed work and the buttons
    // don't stay disabled.
    await work().catch(failure => logFailure('Cannot save a smart form: ', failure));
    setBusy(false);
  }
  async function save() {
    await saved.save();
    // Checked after storing, so a text that can't be read as a number doesn't keep the other
    // answers from being saved. The user is led to the field and gets the error in place of the
    // success message.
    if (saved.isUnread) {
      revealInvalid();
      return report('error', 'commons:forms.typeError.number');
    }
    // Not reached after a failure or an unread text, so "Save" stays available for another try.
    setSavedContent(saved.content);
    report('info', 'notifications:checklist.saved');
  }
  async function submit() {
    // A falsy result means that the form was not submitted. The callback must not run then, and
    // the form stays open.
    if (!(await saved.submit())) return report('error', 'screens:Error.description');
    report('info', 'notifications:checklist.saved');
    // Waiting keeps the header busy until the callback is done. Without a callback the form
    // closes, except on tablets, where it stays.
    if (callback) await callback();
    else if (!isTablet) saved.close();
  }

  const { sections } = shown;
  const answered = sections.filter(({ status }) => status === SmartFormStates.DONE).length;
  // Compares by identity, so `content` has to be replaced on a change and never altered in place.
  // A form just opened has nothing to save.
  const hasChanged = savedContent !== saved.content;
  // A submitted form shows either its status or, with a callback, a button that runs the callback
  // again. A locked form that isn't submitted shows neither button nor status.
  return (
    <View style={styles.header}>
      <View style={styles.texts}>
        {!!title && <Text typography="h6">{title}</Text>}
        {sections.length > 0 && (
          <Text typography="caption" color="grey600">
            {t('screens:SmartForm.sections', { answered, total: sections.length })}
          </Text>
        )}
      </View>
      {saved.isSubmitted && !callback && <StatusTag status={SmartFormStates.COMPLETED} />}
      {saved.isSubmitted && callback && (
        <Button type="contained" loading={isBusy} onPress={() => run(callback)} style={styles.button}>
          {t('commons:continue')}
        </Button>
      )}
      {!saved.isSubmitted && !isLocked && (
        <SaveSubmitMenuButton
          onSave={hasChanged ? () => run(save) : undefined}
          onSubmit={shown.isComplete ? () => run(submit) : undefined}
          isBusy={isBusy}
        />
      )}
    </View>
  );
}

const styles = createStylesheet(({ colors, spacing }) => ({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.lg,
    minHeight: 64,
    padding: spacing.lg,
    borderBottomWidth: 1,
    borderColor: colors.grey300,
    backgroundColor: colors.white,
  },
  texts: { flex: 1 },
  button: { minHeight: 46, paddingHorizontal: spacing.xl },
}));
