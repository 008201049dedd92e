import { Pressable, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Icon, Text } from '~/components';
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

/** The people whose time it is, or the tool. Each can be taken out again. */
export function OwnerField({ form, disabled, onOpen }: OwnerFieldProps) {
  const { t } = useTranslation('screens:TimeCapture');
  const { values, isTool } = form;
  const ids = isTool ? values.Tools : values.Users;
  const prompt = t(isTool ? 'tool' : 'employee');
  const remove = (id: string) =>
    isTool ? form.chooseTool() : form.choosePeople(ids.filter(other => other !== id));
  return (
    <View style={styles.field}>
      {/* It lies below the chips, since a button can't hold others. */}
      <Pressable role="button" aria-label={prompt} disabled={disabled} onPress={onOpen} style={styles.button}>
        <Icon name={isTool ? 'tools' : 'account'} />
        <Text type="body2" color="main" style={styles.prompt}>
          {ids.length ? '' : prompt}
        </Text>
        {!disabled && <Icon name="chevron-right" />}
      </Pressable>
      {ids.map(id => (
        <Owner key={id} id={id} isTool={isTool} onRemove={disabled ? undefined : () => remove(id)} />
      ))}
    </View>
  );
}

function Owner({ id, isTool, onRemove }: { id: string; isTool: boolean; onRemove?: () => void }) {
  const name = useSelector((state: RootState) => (isTool ? selectToolTitle : selectUserName)(state, id));
  return <Chip onClear={onRemove}>{name}</Chip>;
}

const styles = StyleSheet.create({
  field: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignContent: 'center',
    alignItems: 'center',
    gap: 8,
    minHeight: 48,
    paddingLeft: 34,
    paddingRight: 24,
  },
  button: { ...StyleSheet.absoluteFillObject, flexDirection: 'row', alignItems: 'center', gap: 10 },
  prompt: { flex: 1 },
});
