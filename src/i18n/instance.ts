import i18next from 'i18next';
import { translationCatalogue } from './catalogues';

/** Spoken until another language is known, and wherever that one lacks a text. */
export const DEFAULT_LANGUAGE = 'EN';

export const i18n = i18next.createInstance({
  resources: translationCatalogue,
  lng: DEFAULT_LANGUAGE,
  fallbackLng: DEFAULT_LANGUAGE,
  keySeparator: '.',
  nsSeparator: ':',
  interpolation: { escapeValue: false },
  missingInterpolationHandler: () => '',
  // A path that leads to a group of texts is as good as a wrong one.
  returnedObjectHandler: path => path,
  showSupportNotice: false,
});
i18n.init();

/** The codes of all languages that have texts, also of those that only the back end knows. */
export const getLanguages = () => Object.keys(i18n.store.data);
