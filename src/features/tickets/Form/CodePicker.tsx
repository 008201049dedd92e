/*
 * Fits the group picker to catalogue codes: the two ids held by the form become a text to show,
 * and a picked entry becomes the two ids again.
 */
import type { ComponentProps } from 'react';
import { FormInputs } from '~/components/form';
import { useTranslation } from '~/i18n';
import type { CodeValue } from '~/models/tickets/ticketFields';
import { getCodeTranslation } from '~/models/tickets/ticketSettings';
import type { RecordOf } from '~/schema';

const { GroupPicker } = FormInputs;

interface CodePickerProps extends Omit<ComponentProps<typeof GroupPicker>, 'value' | 'values' | 'keyId'> {
  groups: NonNullable<RecordOf<'Catalog'>['CodeGroups']>;
  value?: CodeValue;
}

/** Chooses a code of a catalogue. The form only holds its ids, since its text may be loaded later. */
export function CodePicker({ groups, value, ...input }: CodePickerProps) {
  const { t } = useTranslation('screens:Ticket');
  // A code without a translation in the groups is shown as it is: { group: 'A', code: '12' } then
  // reads "12".
  const text = value && (getCodeTranslation(groups, value.group, value.code) || value.code);
  // The caller may replace the placeholder, but not what follows the spread.
  return (
    <GroupPicker
      placeholder={t('selectValue')}
      {...input}
      keyId="text"
      value={{ text }}
      values={groups}
      onMapValue={({ value: { parent, ...code } }): CodeValue => ({
        code: (code as { CodeId?: string }).CodeId ?? '',
        group: (parent as { CodeGroupId?: string } | undefined)?.CodeGroupId ?? '',
      })}
    />
  );
}
