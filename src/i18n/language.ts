import dayjs from 'dayjs';
import { getItem, setItem } from '~/device/storage';
import { getDateLocale } from './dateLocales';
import { DEFAULT_LANGUAGE, i18n } from './instance';
import { toDecimals, toLocale } from './locale';

let isChosen = false;

/** The code of the current language. Use it also for records that exist in several languages. */
export const getLanguage = () => i18n.language;

/** The current language for the platform's own functions, such as `Intl.Collator`. */
export const getLocale = () => toLocale(getLanguage());

/**
 * Writes an amount for the screen or a document, with the decimal sign of the language. Fields, ids and everything that is
 * stored keep the point.
 */
export const writeNumber = (amount: number | string = '', language = getLanguage()) =>
  toDecimals(amount, language);

/** False until the remembered language is loaded. Meanwhile the app uses the default language. */
export const isLanguageChosen = () => isChosen;

/** Changes the language of texts and dates, and remembers it for the next start. */
export function setLanguage(language = DEFAULT_LANGUAGE): void {
  if (isChosen && language === getLanguage()) return;
  isChosen = true;
  i18n.changeLanguage(language);
  dayjs.locale(getDateLocale());
  setItem('language', language).catch(() => undefined);
}

export async function restoreLanguage(): Promise<void> {
  const remembered = await getItem('language').catch(() => undefined);
  // The user's language may have been set meanwhile. It has priority.
  if (!isChosen) setLanguage(remembered || DEFAULT_LANGUAGE);
}
