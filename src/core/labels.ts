import { DEFAULT_LANGUAGE, getGlobalT, i18n, writeNumber } from '~/i18n';
import type { RecordOf } from '~/schema';

type Label<Field extends string> = { Language?: string } & { [Name in Field]?: string };

/** The label in a language (the app's, if none is given), or in the default language, or the first one. */
export function getTranslationByDescription<Field extends string = 'Text'>(
  labels: Label<Field>[] | undefined,
  field = 'Text' as Field,
  language = i18n.language,
): string {
  if (!Array.isArray(labels)) return '';
  const named = labels.filter(label => label[field]);
  const inLanguage = (code: string) =>
    named.find(label => label.Language?.toLowerCase() === code.toLowerCase());
  return (inLanguage(language) ?? inLanguage(DEFAULT_LANGUAGE) ?? named[0])?.[field] ?? '';
}

const uuid = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i;

/** The short form of an id for the screen: generated ids are cut, and numbers lose their leading zeros. */
export function generateKey(id: string | undefined): string {
  if (!id) return '';
  if (uuid.test(id)) return id.slice(0, 10);
  return /\D/.test(id) && !id.startsWith('00') ? id : id.replace(/^0+/, '');
}

/** What an order or a request is called where others can have the same title: "42 - Mend the pump". */
export const getNumberedTitle = (
  id: string,
  { ExternalId, Title }: { ExternalId?: string; Title?: string },
) => [generateKey(ExternalId || id), Title].filter(Boolean).join(' - ');

/** An amount with its unit: "2.5 l". Without a unit it counts pieces. */
export const getAmountLabel = (amount: number | string = 0, unit = ''): string =>
  unit
    ? `${writeNumber(amount)} ${unit}`
    : getGlobalT()('commons:availableStock', { value: writeNumber(amount) });

/** The theme's grey500. */
const noColor = '#9E9E9E';

/** A priority as a tag. */
export function getPriorityStatus(priority: RecordOf<'Priority'>) {
  const title = getTranslationByDescription(priority.Descriptions);
  const color = priority.Color || noColor;
  return { title, label: title, key: title, color, background: `${color}20`, value: priority.Priority };
}

/** The status of an order as a tag. */
export function getOrderStatus({ Descriptions, Color }: RecordOf<'StatusType'>) {
  const color = Color || noColor;
  return { label: getTranslationByDescription(Descriptions), color, background: `${color}20` };
}
