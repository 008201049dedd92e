/*
 * Renders a list of choices as pressable rows inside an action sheet. The parent opens and closes
 * the sheet through `ref`, and each row hands its press straight to the choice's own `onPress`.
 */
import type { ComponentProps, Ref } from 'react';
import type { IconName } from '~/headless/Glyph';
import { ActionSheet, type ActionSheetHandle } from '../display/ActionSheet';
import { Icon } from '../primitives/Icon';
import { Pressable } from '../primitives/Pressable';
import { Text } from '../primitives/Text';
import { createStylesheet } from '../theme';

interface Choice {
  /**
   * Also the React key of the row, so no two choices of a sheet may share a text.
   */
  text: string;
  icon: IconName;
  set?: ComponentProps<typeof Icon>['set'];
  onPress: () => void;
}

/** A sheet with one action in each row. Empty ones are left out. */
export const ChoiceSheet = ({
  ref,
  choices,
}: {
  ref: Ref<ActionSheetHandle>;
  /**
   * `false` is allowed so that a caller can write `condition && choice` in the list.
   */
  choices: (Choice | false)[];
}) => (
  <ActionSheet ref={ref}>
    {choices
      .filter(choice => choice !== false)
      .map(({ text, icon, set, onPress }) => (
        <Pressable key={text} onPress={onPress} style={styles.row}>
          <Icon name={icon} set={set} size={24} />
          <Text typography="body2">{text}</Text>
        </Pressable>
      ))}
  </ActionSheet>
);

const styles = createStylesheet(({ colors, spacing }) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.lg,
    height: 50,
    borderBottomWidth: 1,
    borderColor: colors.grey300,
  },
}));
