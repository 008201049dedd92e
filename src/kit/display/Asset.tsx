/*
 * Draws one asset as a row with up to three separate controls: a radio button to choose it, the
 * content to open it, and an arrow to its children. Each control appears or becomes pressable only
 * if its handler is given. The flags about work to be done are passed on to Marks, which turns
 * them into icons by a table.
 */
import { View } from 'react-native';
import type { IconName } from '~/headless/Glyph';
import { TouchTarget } from '~/headless/TouchTarget';
import { type TextKey, useTranslation } from '~/i18n';
import { Choice } from '../inputs/Choice';
import { Icon } from '../primitives/Icon';
import { Pressable } from '../primitives/Pressable';
import { Text } from '../primitives/Text';
import { createStylesheet, hexToRGBA, spacing } from '../theme';

/** What is to be done at an asset, and what of it is done. */
export interface AssetMarks {
  /**
   * The flags come in pairs: the first says that there is such work, the second that it is done.
   * The second has no effect without the first.
   */
  hasMeasuringPoints?: boolean;
  measuringPointsCompleted?: boolean;
  hasClassifications?: boolean;
  classificationsCompleted?: boolean;
  hasChecklists?: boolean;
  checklistsCompleted?: boolean;
  hasObjectCheck?: boolean;
  objectChecked?: boolean;
}

interface Props extends AssetMarks {
  label: string;
  sublabel: string;
  /** The asset above it. */
  parent?: { id: string; title: string };
  extensions?: string[];
  address?: string;
  assetType: string;
  /** It is shown beside the list. */
  focused?: boolean;
  /**
   * Seen only together with onSelect, as it sets the state of the radio button.
   */
  selected?: boolean;
  /** With this the row has a button to choose it. */
  onSelect?: () => void;
  onPress?: () => void;
  onOpenChildren?: () => void;
}

/** A row for an asset. */
export function Asset({ label, sublabel, parent, extensions = [], address, assetType, ...rest }: Props) {
  // Whatever isn't named here ends up in the marks, so a new prop of the row has to be taken out
  // here as well.
  const { focused, selected = false, onSelect, onPress, onOpenChildren, ...marks } = rest;
  const { t } = useTranslation();
  // Lines without text are dropped, so they leave no gap. A parent with id "12" and title "Pump"
  // reads "12 - Pump"; if one of the two is empty, the dash goes too.
  const lines = [
    { text: parent && [parent.id, parent.title].filter(Boolean).join(' - '), numberOfLines: 2 },
    { text: extensions.join(' • ') },
    { text: address, numberOfLines: 2 },
  ].filter(({ text }) => text);

  // Built once, since the same content goes either into a pressable or into a plain view.
  const content = (
    <>
      <View style={styles.texts}>
        <Text typography="h7" numberOfLines={1}>
          {label}
        </Text>
        <Text typography="caption" numberOfLines={1}>
          {sublabel}
        </Text>
        {lines.map(({ text, numberOfLines }, place) => (
          <Text key={place.toString()} typography="caption" numberOfLines={numberOfLines} style={styles.line}>
            {text}
          </Text>
        ))}
      </View>
      <View style={styles.right}>
        <Marks {...marks} />
        <Text typography="caption" color="secondary">
          {assetType}
        </Text>
      </View>
    </>
  );
  // The controls are siblings and not nested, so choosing the asset or opening its children
  // doesn't also press the content.
  return (
    <View style={[styles.row, focused && styles.focused]}>
      {onSelect && (
        <Choice
          role="radio"
          aria-checked={selected}
          // Several assets can have the same title.
          aria-label={[label, sublabel].filter(Boolean).join(' ')}
          onPress={() => onSelect()}
        >
          <TouchTarget />
          <Icon
            name={selected ? 'radiobox-marked' : 'radiobox-blank'}
            size={24}
            color={selected ? 'primary' : 'black'}
          />
        </Choice>
      )}
      {onPress ? (
        <Pressable aria-current={focused || undefined} onPress={() => onPress()} style={styles.content}>
          {content}
        </Pressable>
      ) : (
        <View style={styles.content}>{content}</View>
      )}
      <View style={styles.children}>
        {onOpenChildren && (
          <Pressable
            aria-label={`${t('screens:AssetList.hierarchy')}: ${label || sublabel}`}
            onPress={() => onOpenChildren()}
          >
            <TouchTarget />
            <Icon name="keyboard-arrow-right" color="grey700" />
          </Pressable>
        )}
      </View>
    </View>
  );
}

/**
 * The order here is the order on the screen. The icon also serves as the key in Marks, so no two
 * entries may share one.
 */
const marks: [has: keyof AssetMarks, isDone: keyof AssetMarks, icon: IconName, name: TextKey][] = [
  [
    'hasMeasuringPoints',
    'measuringPointsCompleted',
    'set-square',
    'screens:AssetList.filter.measurementPoints',
  ],
  [
    'hasClassifications',
    'classificationsCompleted',
    'playlist-add-check',
    'screens:AssetList.filter.classifications',
  ],
  ['hasChecklists', 'checklistsCompleted', 'text-box-check', 'screens:AssetList.filter.checklists'],
  ['hasObjectCheck', 'objectChecked', 'check', 'screens:Assets.confirm'],
];

/**
 * Done and open work differ by colour alone on the screen, so the label adds the word for
 * completed for those who can't see it.
 */
function Marks(given: AssetMarks) {
  const { t } = useTranslation();
  return (
    <View style={styles.marks}>
      {marks.map(([has, isDone, icon, name]) =>
        given[has] ? (
          <View
            key={icon}
            role="img"
            aria-label={given[isDone] ? `${t(name)}: ${t('commons:completed')}` : t(name)}
          >
            <Icon name={icon} color={given[isDone] ? 'primary' : 'grey600'} />
          </View>
        ) : null,
      )}
    </View>
  );
}

/**
 * The transparent border takes up its width all the time, so a row doesn't shift when it gets the
 * focused colour. The last column keeps its 20 even without an arrow, which keeps the asset types
 * of all rows in line.
 */
const styles = createStylesheet(({ colors }) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.lg,
    minHeight: 48,
    paddingVertical: spacing.m,
    paddingHorizontal: spacing.lg,
    borderWidth: 1,
    borderColor: colors.transparent,
    borderRadius: 4,
    backgroundColor: colors.white,
  },
  focused: { borderColor: colors.primary },
  content: { flex: 1, flexDirection: 'row', gap: spacing.lg },
  texts: { flex: 1 },
  line: { color: hexToRGBA('black', 60) },
  right: { alignItems: 'flex-end', justifyContent: 'space-between' },
  marks: { flexDirection: 'row', gap: spacing.s },
  children: { width: 20 },
}));
