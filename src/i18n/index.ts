import { restoreLanguage } from './language';
import { getLocaleOverrides } from './overrides';

export { getDateLocale } from './dateLocales';
export { DEFAULT_LANGUAGE, getLanguages, i18n } from './instance';
export { getLanguage, getLocale, setLanguage, writeNumber } from './language';
export { getGlobalT, getTexts, type TextKey, type Translate, useTranslation } from './texts';
export { getLocaleOverrides };

/** Restores the language and the texts that the device remembers. Each run of a bundle begins with it. */
export function restoreTexts(): void {
  restoreLanguage();
  getLocaleOverrides();
}
