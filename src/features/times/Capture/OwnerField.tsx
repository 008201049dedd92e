/*
 * Draws the owner of a time: an icon, a chip for each chosen id, and a button that opens the list.
 * The choice itself lives in the form, so removing a chip calls the form, which then passes down
 * the new ids. When disabled, the chips can't be removed and the button is gone.
 */
import { Pressable, StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import { Icon, Row, Text } from '~/components';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { Chip } from '~/kit';
import { selectUserName } from '~/models/people/users';
import { selectToolTitle } from '../../tools/models/tools';
import type { TimeFormState } from './useTimeForm';

interface OwnerFieldProps {
  form: TimeFormState;
  disabled: boolean;
  /** Opens the list to choose from. */
  onOpen: () => void;
}

/** Shows the chosen people or the tool as chips, which the user can remove. */
export function OwnerField({ form, disabled, onOpen }: OwnerFieldProps) {
  const { t } = useTranslation('screens:TimeCapture');
  const { values, isTool } = form;
  const ids = isTool ? values.Tools : values.Users;
  // This text always names the button for screen readers, but is visible only while nothing is
  // chosen.
  const prompt = t(isTool ? 'tool' : 'employee');
  // People are passed on as the whole remaining list: with A and B chosen, removing A passes just
  // B. For a tool the id isn't needed, as `chooseTool` is called without one.
  const remove = (id: string) =>
    isTool ? form.chooseTool() : form.choosePeople(ids.filter(other => other !== id));
  return (
    <Row style={styles.field}>
      <Icon name={isTool ? 'tools' : 'account'} />
      <Row style={styles.chips}>
        {ids.map(id => (
          <Owner key={id} id={id} isTool={isTool} onRemove={disabled ? undefined : () => remove(id)} />
        ))}
      </Row>
      {!disabled && (
        <Pressable role="button" aria-label={prompt} onPress={onOpen} style={styles.button}>
          <Text type="body2" color="main">
            {ids.length ? '' : prompt}
          </Text>
          <Icon name="chevron-right" />
        </Pressable>
      )}
    </Row>
  );
}

/**
 * A component for each id, so that each chip can call its own `useSelector`.
 */
function Owner({ id, isTool, onRemove }: { id: string; isTool: boolean; onRemove?: () => void }) {
  // The selector is chosen inside one hook call, which keeps the order of hooks the same for
  // people and tools.
  const name = useSelector((state: RootState) => (isTool ? selectToolTitle : selectUserName)(state, id));
  return <Chip onClear={onRemove}>{name}</Chip>;
}

/**
 * The row has the same minimum height as the button, so it doesn't collapse when a disabled field
 * leaves the button out. `flexShrink` lets many chips wrap instead of pushing the button away.
 */
const styles = StyleSheet.create({
  field: { gap: 10, minHeight: 48 },
  chips: { flexShrink: 1, flexWrap: 'wrap', gap: 8 },
  /** Takes the width that the chips leave free. */
  button: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    minWidth: 48,
    minHeight: 48,
  },
});
