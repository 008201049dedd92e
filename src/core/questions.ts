import { getGlobalT, type TextKey } from '~/i18n';
import { duringSession, perSession } from '~/platform';
import { type AlertButton, dialogs } from './dialogs';
import { logFailure } from './log';

const current = perSession((): { question?: Promise<unknown> } => ({}));

/**
 * Runs a conversation that the app begins on its own, as soon as no order is open. Such conversations never overlap, since
 * one alert takes the place of another. With `isWelcome` it doesn't wait until the order is closed.
 */
export async function askInTurn<Answer>(
  converse: () => Promise<Answer>,
  isWelcome: () => boolean = () => false,
): Promise<Answer | undefined> {
  const own = current();
  do {
    await own.question;
    if (!isWelcome()) await duringSession(dialogs.untilInLists());
  } while (own.question);
  const answer = converse()
    .catch(failure => void logFailure('Cannot do what the user has chosen: ', failure))
    .finally(() => {
      own.question = undefined;
    });
  own.question = answer;
  return answer;
}

/** The text and the look of an alert's button. */
type Label = Omit<AlertButton, 'onPress'>;

/**
 * Shows an alert and answers the name of the button that the user has pressed. With `canWait` the user can also close it,
 * which answers undefined. So does the signal `end`, once there is nothing left to ask. A logout closes the alert without an
 * answer.
 */
export const choose = <Name extends string>(
  title: string,
  text: string,
  buttons: Record<Name, Label>,
  canWait = false,
  end?: AbortSignal,
): Promise<Name | undefined> =>
  duringSession(
    new Promise(resolve => {
      const shown = Object.entries<Label>(buttons).map(([name, look]) => ({
        ...look,
        onPress: () => resolve(name as Name),
      }));
      dialogs.showAlert(title, text, shown, canWait, () => resolve(undefined), end);
    }),
  );

/**
 * Asks a question with yes or no. Without a look of its own the "no" is "Cancel", and closing the question means the same.
 *
 *     if (await ask(t('deletion.title'), t('deletion.subtitle'), { text: t('delete'), color: 'error' })) remove();
 */
export async function ask(
  title: string,
  text: string,
  yes: Label,
  no?: Label,
  end?: AbortSignal,
): Promise<boolean> {
  const cancel: Label = { text: getGlobalT()('commons:cancel'), type: 'text', color: 'grey700' };
  const buttons = { no: { ...cancel, ...no }, yes: { type: 'contained', ...yes } } as const;
  return (await choose(title, text, buttons, true, end)) === 'yes';
}

const unsavedInput = {
  title: 'screens:MeterReadingProcess.alert.title',
  text: 'screens:MeterReadingProcess.alert.subtitle',
  /** The label of the button that leaves. */
  leave: 'commons:continue',
} satisfies Record<string, TextKey>;

/** Asks whether unsaved input may be lost, also with texts of its own. For `end` see `choose`. */
export function askToLoseInput(
  { title, text, leave }: Record<keyof typeof unsavedInput, TextKey> = unsavedInput,
  end?: AbortSignal,
): Promise<boolean> {
  const t = getGlobalT();
  return ask(t(title), t(text), { text: t(leave) }, undefined, end);
}
