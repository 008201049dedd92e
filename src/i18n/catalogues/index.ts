import { EN } from './en';

/**
 * All texts by language, namespace and path. A further language goes beside the English one, by its code in the order
 * of the alphabet; whatever it lacks shows in English.
 */
export const translationCatalogue = { EN };
