import { dateTime } from '~/core/dateTime';
import { writeNumber } from '~/i18n';
import { fillTemplate, forJson } from './template';

/** A field of a form that a document shows. */
export interface FormEntry {
  id: string;
  type: string;
  /** A template for the value, or the value itself. */
  value?: unknown;
  /** A template that gives further fields as JSON. */
  $json?: string;
}

/** The printed value of each form entry. */
export type FormValues = Record<string, unknown>;

export const toFormValues = (entries: FormEntry[], data: object, language: string): FormValues =>
  Object.fromEntries(entries.map(entry => [entry.id, print(fill(entry, data), language)]));

function fill({ $json, ...entry }: FormEntry, data: object): FormEntry {
  const value =
    typeof entry.value === 'string' && entry.value ? fillTemplate(entry.value, data) : entry.value;
  return { ...entry, value, ...($json ? JSON.parse(fillTemplate($json, data, forJson)) : {}) };
}

function print({ type, value }: FormEntry, language: string): unknown {
  switch (type) {
    case 'checkbox':
      return value ? '[X]' : '[  ]';
    case 'radio-checkboxes':
    case 'radio-checkboxes-multiple':
    case 'dropdown':
    case 'dropdown-multiple':
      return [value].flat().map(option => (option as { value?: unknown } | undefined)?.value ?? option ?? '');
    case 'input-number':
    case 'input-number-ol':
      return typeof value === 'number' || typeof value === 'string' ? writeNumber(value, language) : '';
    case 'input-text':
      return value ?? '';
    case 'date':
      return typeof value === 'string' && value && dateTime(value).isValid()
        ? dateTime(value).toDateFormat()
        : ' ';
    default:
      return '';
  }
}
