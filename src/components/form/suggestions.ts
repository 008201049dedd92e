import { searchFor } from '~/core/search';

/** A record, or a plain text. */
export type Suggestion = object | string;

/** The fields of the records that the picker uses. Without any, the suggestions are plain texts. */
export interface SuggestionKeys {
  /** The field whose text the form stores. */
  valueKey?: string;
  /** The fields that make up the name on the screen. */
  mappingKey?: string | string[];
}

const read = (suggestion: Suggestion, keys: string | string[]) =>
  [keys]
    .flat()
    .map(key => (suggestion as Record<string, unknown>)[key] ?? '')
    .join(' ')
    .trim();

/** What the form stores for a suggestion. */
export function toValue(suggestion: Suggestion, { valueKey, mappingKey }: SuggestionKeys): string {
  const key = valueKey ?? mappingKey;
  return key ? read(suggestion, key) : String(suggestion);
}

/** The names of all suggestions by the text that the form stores. */
export const toNames = (values: Suggestion[], keys: SuggestionKeys) =>
  new Map(
    values.map(value => {
      const name = keys.mappingKey ?? keys.valueKey;
      return [toValue(value, keys), name ? read(value, name) : String(value)];
    }),
  );

export const findSuggestions = <Value extends Suggestion>(
  values: Value[],
  search: string,
  { valueKey, mappingKey }: SuggestionKeys,
) => {
  const keys = [mappingKey ?? [], valueKey ?? []].flat();
  const isFound = searchFor(search);
  return values.filter(value => isFound(keys.length ? read(value, keys) : value));
};
