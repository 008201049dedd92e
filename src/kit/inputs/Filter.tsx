/*
 * Draws the row above a list in one of two layouts, chosen by the stage that the state behind
 * `control` is in. In the stage 'sort' the row holds the picker, a button for the direction and
 * one to close; otherwise it holds the search field and up to three buttons. What the user does
 * here goes out through `dispatch`, and the new state comes back through `useStateMachine`.
 * Scanning and choosing filters are left to the caller's callbacks.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { getPlatform } from '~/device/launch';
import type { IconName } from '~/headless/Glyph';
import { useTranslation } from '~/i18n';
import { NotificationBadge } from '../display/marks';
import { Icon } from '../primitives/Icon';
import { Pressable } from '../primitives/Pressable';
import { createStylesheet, hexToRGBA } from '../theme';
import { type FilterControl, useStateMachine } from './filterState';
import { Picker } from './Picker';
import { SearchBar } from './SearchBar';
import type { TextFieldProps } from './TextField';

/**
 * `value` and `onChange` are taken out because the search text belongs to the state behind
 * `control`.
 */
interface Props extends Omit<TextFieldProps, 'value' | 'onChange'> {
  control: FilterControl;
  /** The sort options. */
  data?: { label: string; value: string }[];
  /** A text before the chosen sort, such as "Sort by:". */
  prefix?: string;
  /**
   * Without it there is no scan button; on Windows there is none in either case.
   */
  onScanPress?: () => void;
  /**
   * Without it there is no filter button, even if the state counts some filters.
   */
  onFilterPress?: () => void;
  /**
   * Hides only the button that leads to sorting. If the stage is 'sort' already, the sort row
   * still appears.
   */
  disableSorting?: boolean;
}

/** The bar above a list, with search, scanner, sorting and a button for the filters. */
export function Filter(props: Props) {
  // The rest in `input` is spread onto the search field, so a new property of the bar itself must
  // be taken out here.
  const { control, data = [], prefix, onScanPress, onFilterPress, disableSorting, ...input } = props;
  const { loading, style } = input;
  const { state, dispatch } = useStateMachine(control);
  const { search, sort, orderBy, filters, isDirty } = state;
  const { t } = useTranslation('commons');

  // `change-stage` names no target: the sort button below sends it to get here, and the close
  // button sends the same action to leave.
  if (state.stage === 'sort')
    return (
      <View style={styles.bar}>
        <Picker
          autoClose
          loading={loading}
          prefix={prefix}
          data={data}
          value={sort}
          onChange={value => dispatch({ type: 'set-sort', value: String(value) })}
          style={[styles.input, style]}
        />
        <BarButton
          label={[prefix, orderBy].join(' ')}
          icon={orderBy === 'asc' ? 'sort-ascending' : 'sort-descending'}
          isHighlighted={orderBy === 'desc'}
          disabled={loading}
          onPress={() => dispatch({ type: 'change-order-by' })}
        />
        <BarButton
          label={t('close')}
          icon="close"
          disabled={loading}
          onPress={() => dispatch({ type: 'change-stage' })}
        />
      </View>
    );
  // The spread comes first, so that `value`, `onChange` and `style` win over it. With 3 filters
  // the last button is highlighted and has a badge; with 0 the comparison gives false, whereas a
  // bare `filters &&` would put the number 0 into the view.
  return (
    <View style={styles.bar}>
      <SearchBar
        {...input}
        value={search}
        onChange={value => dispatch({ type: 'set-search', value })}
        style={[styles.input, style]}
      />
      {onScanPress && getPlatform() !== 'windows' && (
        <BarButton label="QR" icon="qr-code-scanner" disabled={loading} onPress={onScanPress} />
      )}
      {!disableSorting && (
        <BarButton
          label={prefix || t('sortBy')}
          icon="sort"
          isHighlighted={isDirty}
          disabled={loading}
          onPress={() => dispatch({ type: 'change-stage' })}
        />
      )}
      {onFilterPress && (
        <BarButton
          label={t('filter')}
          icon="filter-alt"
          isHighlighted={filters > 0}
          disabled={loading}
          onPress={onFilterPress}
        >
          {filters > 0 && <NotificationBadge count={filters} />}
        </BarButton>
      )}
    </View>
  );
}

interface BarButtonProps {
  /** The name for screen readers. */
  label: string;
  icon: IconName;
  isHighlighted?: boolean;
  disabled?: boolean;
  onPress: () => void;
  children?: ReactNode;
}

/**
 * The icon has the primary colour when highlighted; otherwise the neutral style is laid over it.
 */
const BarButton = ({ label, icon, isHighlighted, disabled, onPress, children }: BarButtonProps) => (
  <Pressable aria-label={label} disabled={disabled} onPress={onPress} style={styles.button}>
    <View style={styles.icon}>
      <Icon name={icon} color="primary" style={!isHighlighted && styles.neutral} />
      {children}
    </View>
  </Pressable>
);

const styles = createStylesheet(() => ({
  bar: { flexDirection: 'row', alignItems: 'center' },
  input: { flex: 1 },
  // The bar has no room for a ring around it.
  button: { alignItems: 'center', justifyContent: 'center', width: 48, height: 48, outlineOffset: -3 },
  // Room for the badge on its corner.
  icon: { paddingVertical: 6, paddingHorizontal: 10 },
  neutral: { color: hexToRGBA('black', 54) },
}));
