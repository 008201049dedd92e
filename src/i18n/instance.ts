import i18next from 'i18next';
import { translationCatalogue } from './catalogues';

/** The language until another one is known, and for texts that are missing in another one. */
export const DEFAULT_LANGUAGE = 'EN';

export const i18n = i18next.createInstance({
  resources: translationCatalogue,
  lng: DEFAULT_LANGUAGE,
  fallbackLng: DEFAULT_LANGUAGE,
  keySeparator: '.',
  nsSeparator: ':',
  interpolation: { escapeValue: false },
  missingInterpolationHandler: () => '',
  // A path to a group of texts is treated like a wrong path.
  returnedObjectHandler: path => path,
});
i18n.init();

/** The codes of all languages with texts, including those for which only the back end has texts. */
export const getLanguages = () => Object.keys(i18n.store.data);
