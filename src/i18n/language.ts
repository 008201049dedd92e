import dayjs from 'dayjs';
import { getItem, setItem } from '~/device/storage';
import { getDateLocale } from './dateLocales';
import { DEFAULT_LANGUAGE, i18n } from './instance';

let isChosen = false;

/** The code of the current language; records that exist in several languages are chosen by it, too. */
export const getLanguage = () => i18n.language;

/** False while the app speaks the default language because the remembered one hasn't been read yet. */
export const isLanguageChosen = () => isChosen;

/** Switches texts and dates at once, and remembers the language for the next start. */
export function setLanguage(language = DEFAULT_LANGUAGE): void {
  if (isChosen && language === getLanguage()) return;
  isChosen = true;
  i18n.changeLanguage(language);
  dayjs.locale(getDateLocale());
  setItem('language', language).catch(() => undefined);
}

export async function restoreLanguage(): Promise<void> {
  const remembered = await getItem('language').catch(() => undefined);
  // The user's record may have been read before.
  if (!isChosen) setLanguage(remembered || DEFAULT_LANGUAGE);
}
