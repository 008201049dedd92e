import i18next, { type FormatterModule } from 'i18next';
import { translationCatalogue } from './catalogues';
import { toDecimals } from './locale';

/** The language until another one is known, and for texts that are missing in another one. */
export const DEFAULT_LANGUAGE = 'EN';

/** Gives numbers in a text the decimal sign of its language. */
const formatter: FormatterModule = {
  type: 'formatter',
  init: () => undefined,
  add: () => undefined,
  addCached: () => undefined,
  format: (value, _, language = DEFAULT_LANGUAGE) =>
    typeof value === 'number' ? toDecimals(value, language) : value,
};

export const i18n = i18next.createInstance({
  resources: translationCatalogue,
  lng: DEFAULT_LANGUAGE,
  fallbackLng: DEFAULT_LANGUAGE,
  keySeparator: '.',
  nsSeparator: ':',
  interpolation: { escapeValue: false, alwaysFormat: true },
  missingInterpolationHandler: () => '',
  // A path to a group of texts is treated like a wrong path.
  returnedObjectHandler: path => path,
});
i18n.use(formatter).init();

/** The codes of all languages with texts, including those for which only the back end has texts. */
export const getLanguages = () => Object.keys(i18n.store.data);
