/*
 * Offers people as checkboxes, of which several can be ticked, and a search field above them. The
 * search text is kept here and goes into the selector that supplies the rows. The choice belongs
 * to the parent, which receives a complete new list of addresses after each press.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import { Card } from '~/components';
import { FormInputs } from '~/components/form';
import { testIds } from '~/components/testIds';
import { toggle } from '~/core/helpers/lists';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { getUserName, selectUsers } from '~/models/people/users';
import { selectSettings } from '~/models/settings/workOrderSettings';
import { UserSelectionTypes } from '~/schema';

const { Checkbox, Search } = FormInputs;

interface UserSelectionListProps {
  /** Their e-mail addresses. */
  chosen: string[];
  onChange: (chosen: string[]) => void;
}

/** The colleagues for whom time can be booked, after the user. */
export function UserSelectionList({ chosen, onChange }: UserSelectionListProps) {
  const { t } = useTranslation('screens:TimeCapture');
  const [search, setSearch] = useState('');
  const offer = useSelector((state: RootState) =>
    selectSettings(state, 'TimeConfirmation.UserSelectionType'),
  );
  // If the setting is not a string, the offer falls back to the whole organization.
  const users = useSelector((state: RootState) =>
    selectUsers(state, '', search, typeof offer === 'string' ? offer : UserSelectionTypes.ORGANIZATION, true),
  );
  // `toggle` gets the whole of `chosen`, not just the visible rows, so a choice may include people
  // whom the search hides at the moment. With A and B chosen, a press on B reports A alone.
  return (
    <Card dir="column">
      <Search
        type="outlined"
        placeholder={t('search.placeholder')}
        searchTestId={testIds.timeForm.search}
        value={search}
        onChangeText={setSearch}
      />
      {users.map(user => (
        <Checkbox
          key={user.Email}
          label={getUserName(user)}
          textType="body2"
          value={chosen.includes(user.Email ?? '')}
          onChange={() => onChange(toggle(chosen, user.Email ?? ''))}
          style={styles.row}
        />
      ))}
    </Card>
  );
}

const styles = StyleSheet.create({ row: { minHeight: 48 } });
