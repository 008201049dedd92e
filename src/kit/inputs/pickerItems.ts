type Fields = Record<string, unknown>;

/** An entry of a picker: a text, a number, or a record with a text and a value. */
export type PickerItem = string | number | Fields;

const isRecord = (value: unknown): value is Fields => typeof value === 'object' && value !== null;

const isWithLabel = (item: Fields) => Boolean(item.label);
const isWithoutLabel = (item: Fields) => !item.label && Boolean(item.value);

/** The text of an item's row and the value that choosing it gives. */
export function getRow(item: PickerItem, labelField = 'label', valueField = 'value') {
  if (!isRecord(item)) return { label: String(item), value: item };
  if (isWithLabel(item)) return { label: String(item.label), value: item.value };
  if (isWithoutLabel(item)) return { label: String(item.value), value: item.value };
  return { label: String(item[labelField] ?? ''), value: item[valueField] };
}

/** The text for a chosen value. A value that no item has is shown itself. */
export function getValueLabel(items: PickerItem[], value: unknown, labelField?: string, valueField?: string) {
  if (!value) return '';
  if (isRecord(value)) return getRow(value, labelField, valueField).label;
  const rows = items.map(item => getRow(item, labelField, valueField));
  return rows.find(row => row.value === value)?.label ?? String(value);
}

/** Whether the item is the chosen one. The number 5 equals the text "5", since forms keep numbers as texts. */
export function isFocused(item: PickerItem, value: unknown, labelField?: string, valueField?: string) {
  if (!value) return false;
  const chosen = isRecord(value) ? getRow(value, labelField, valueField).value : value;
  return isRecord(item)
    ? getRow(item, labelField, valueField).value === chosen
    : String(item) === String(chosen);
}
