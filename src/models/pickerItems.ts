import { getTranslationByDescription } from '~/core/labels';

type Labels = Parameters<typeof getTranslationByDescription>[0];

/** What a picker offers of a record: its id, under its label. */
export const toItem = (id = '', labels: Labels) => ({
  key: id,
  value: id,
  title: getTranslationByDescription(labels),
});

/** The same for pickers that know their entries by the name of the id. */
export const toChoice = <Field extends string>(key: Field, value = '', title = '') => ({
  key,
  value,
  title,
  selected: false,
});
