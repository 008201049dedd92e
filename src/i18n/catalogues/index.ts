import { EN } from './en';
import { putTogether } from './putTogether';

const files = import.meta.glob<object>('./{de,es,fr,nl,pt}/**/*.json', { eager: true, import: 'default' });

/** Reads a language from its files. They have the names and the structure of the English ones. */
function read(language: string) {
  const texts: { [namespace: string]: object } = {};
  const screens = {};
  for (const [path, content] of Object.entries(files)) {
    const [, folder, ...names] = path.replace('.json', '').split('/');
    if (folder !== language) continue;
    if (names.length === 1) texts[names[0] ?? ''] = content;
    else Object.assign(screens, content);
  }
  return putTogether(texts, screens);
}

/**
 * All texts by language, namespace and path. Missing texts are shown in English. To add a language, translate the files
 * of `en` into a folder of its own, and add it here and to the pattern above, in alphabetical order. The compiler doesn't
 * tell what else it needs: the names of months and days (`i18n/dateLocales`), the places of its letters in sorted lists
 * (`core/sorting`), what the page says before the app runs (`host/device/browser/notices`), and a line in the tests that
 * list the languages, such as `catalogue.test.ts`.
 */
export const translationCatalogue = {
  DE: read('de'),
  EN,
  ES: read('es'),
  FR: read('fr'),
  NL: read('nl'),
  PT: read('pt'),
};
