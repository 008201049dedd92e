/*
 * Shows one entry of the list as a card. The entry supplies little more than ids, by which the
 * title, progress, status and obligation are looked up in the store, so the card follows changes
 * there. Pressing the row calls the handler of the list, while the link to the asset lies outside
 * the row and has a press of its own.
 */
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { Card, createStylesheet, Icon, Pressable, Text } from '~/kit';
import {
  type SmartFormEntry,
  selectDefinition,
  selectProgress,
  selectSmartFormStatus,
} from '~/models/smartForms/smartForm';
import { SmartFormStates } from '~/schema';
import { Counts } from '../Counts';
import { StatusTag } from '../StatusTag';
import { AssetLink, TaskName } from './owners';

interface Props {
  entry: SmartFormEntry;
  /**
   * True for the form that is selected in the store. The row is then also announced as the current
   * one.
   */
  focused: boolean;
  onPress: () => void;
}

/** A smart form with its stored status, and how much of it is answered. */
export function SmartFormListCard({ entry, focused, onPress }: Props) {
  const { t } = useTranslation('screens');
  const { title } = useSelector((state: RootState) => selectDefinition(state, entry.SmartFormId));
  const progress = useSelector((state: RootState) => selectProgress(state, entry));
  // The status belongs to the single entry, but the title and the star belong to the form. Two
  // entries with the same SmartFormId therefore share title and star, yet each has its own status.
  const status = useSelector((state: RootState) => selectSmartFormStatus(state, entry.SmartFormDataId));
  const isRequired = useSelector(({ smartForm }: RootState) =>
    smartForm.requiredIds.includes(entry.SmartFormId),
  );
  const { sections } = progress;
  // Only sections that are DONE count. With the statuses DONE, IN_PROGRESS and DONE the card tells
  // 2 of 3, and a form without sections leaves this line out.
  const answered = sections.filter(section => section.status === SmartFormStates.DONE).length;
  return (
    <Card focused={focused} showSeparator={false}>
      <Pressable aria-current={focused || undefined} onPress={onPress} style={styles.row}>
        <View style={styles.texts}>
          <Text typography="h7">
            {title}
            {isRequired && (
              <Text color="error" aria-hidden>
                {' *'}
              </Text>
            )}
          </Text>
          {!!entry.TaskId && <TaskName id={entry.TaskId} />}
          {sections.length > 0 && (
            <Text typography="caption" color="grey600">
              {t('SmartFormList.sections', { answered, total: sections.length })}
            </Text>
          )}
          <Counts of={progress} />
        </View>
        <StatusTag status={status} />
        <Icon name="chevron-right" />
      </Pressable>
      {!!entry.AssetId && <AssetLink id={entry.AssetId} assetListItemId={entry.AssetListId} />}
    </Card>
  );
}

const styles = createStylesheet(({ spacing }) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.m, minHeight: 48 },
  texts: { flex: 1, gap: spacing.xs },
}));
