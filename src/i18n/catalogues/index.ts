import { EN } from './en';

/**
 * All texts by language, namespace and path. To add a language, add its code beside the English one, in alphabetical
 * order. Missing texts are shown in English.
 */
export const translationCatalogue = { EN };
