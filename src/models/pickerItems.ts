import { getTranslationByDescription } from '~/core/labels';

type Labels = Parameters<typeof getTranslationByDescription>[0];

/** A picker's item for a record, with its id and its label. */
export const toItem = (id = '', labels: Labels) => ({
  key: id,
  value: id,
  title: getTranslationByDescription(labels),
});

/** An item for pickers whose key is the name of a field. */
export const toChoice = <Field extends string>(key: Field, value = '', title = '') => ({
  key,
  value,
  title,
  selected: false,
});
