import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { type DateInput, dateTime } from '~/core/dateTime';
import { List } from '~/headless/List';
import { useTranslation } from '~/i18n';
import { Choice } from '~/kit/inputs/Choice';
import { Text } from '../Text';
import { setTestID } from '../testIds';
import { theme } from '../theme';
import { getBorder } from './InputFrame';
import { PortalField, type PortalFieldProps } from './PortalField';

interface Props extends PortalFieldProps {
  /** A date, a time stamp or a number of minutes. */
  value?: DateInput | null;
  /**
   * Receives a time stamp on the value's day, or today. If the clocks leave out the chosen time there, it is on the day
   * before, since only its time of day counts.
   */
  onChange?: (time: number) => void;
  /** Shows times in the user's format. */
  useLocalFormat?: boolean;
  /** The number of minutes from one choice to the next. */
  step?: number;
  buttonTestId?: string;
  hoursTestId?: string;
  minutesTestId?: string;
}

const twoDigits = (value: number) => String(value).padStart(2, '0');

/** Chooses a time of day or a duration from a list of hours and one of minutes. Each chosen hour is a full one at first. */
export function TimePicker({ value, onChange, useLocalFormat = false, ...props }: Props) {
  const { step, buttonTestId, hoursTestId, minutesTestId, ...field } = props;
  const { t } = useTranslation();
  const given = dateTime(value ?? '');
  const duration = given.getTimeDuration();
  const [hours, minutes] = [duration.hours(), duration.minutes()];
  const change = (hour: number, minute: number) => {
    const current = given.normalize();
    const moments = [
      // Stays in the same hour. Where one comes twice, the date library would answer the first.
      current.add(minute - current.minute(), 'minute'),
      current.hour(hour).minute(minute),
      current.subtract(1, 'day').hour(hour).minute(minute),
    ];
    const chosen = moments.find(moment => moment.hour() === hour && moment.minute() === minute);
    if (chosen) onChange?.(chosen.valueOf());
  };
  // With another key the list of minutes begins at 00 again. Otherwise the former minutes would seem to count on.
  const [minutesKey, setMinutesKey] = useState(0);
  const chooseHour = (hour: number) => {
    setMinutesKey(minutesKey + 1);
    change(hour, 0);
  };
  const inFormat = (part: 'hours' | 'minutes') => (count: number) =>
    useLocalFormat
      ? dateTime('2000-01-01')
          .set(part === 'hours' ? 'hour' : 'minute', count)
          .toTimeFormat(part)
      : twoDigits(count);
  return (
    <PortalField
      {...field}
      inputContainerId={buttonTestId ?? field.inputContainerId}
      text={useLocalFormat && value ? given.getFormatedDuration() : [hours, minutes].map(twoDigits).join(':')}
      textType="caption"
      textColor={value ? 'primary' : 'grey500'}
      icon="clock"
      look={getBorder(Boolean(field.error?.message), field.disabled)}
      minWidth={220}
      // The lists then end right below a number, so that it can be seen to fade.
      maxHeight={264}
    >
      <View style={styles.lists}>
        <Column
          title={t('commons:hours')}
          count={24}
          chosen={value === '' ? -1 : hours}
          getLabel={inFormat('hours')}
          testId={hoursTestId}
          autoFocus
          onChoose={chooseHour}
        />
        <View aria-hidden>
          <Text type="body2" style={styles.title}>
            {' '}
          </Text>
          <View style={styles.colon}>
            <Text>:</Text>
          </View>
        </View>
        <Column
          key={minutesKey}
          title={t('commons:minutes')}
          count={60}
          step={step}
          chosen={value === '' ? -1 : minutes}
          getLabel={inFormat('minutes')}
          testId={minutesTestId}
          onChoose={minute => change(hours, minute)}
        />
      </View>
    </PortalField>
  );
}

/** High enough for a gloved finger. */
const ROW_HEIGHT = 48;

interface ColumnProps {
  title: string;
  count: number;
  step?: number;
  chosen: number;
  getLabel: (value: number) => string;
  testId?: string;
  /** Takes the focus when it appears. */
  autoFocus?: boolean;
  onChoose: (value: number) => void;
}

function Column({ title, count, step = 1, chosen, getLabel, testId, ...rest }: ColumnProps) {
  const { autoFocus = false, onChoose } = rest;
  return (
    <View style={styles.column}>
      <Text type="body2" align="center" style={styles.title}>
        {title}
      </Text>
      <List
        {...({ role: 'listbox', 'aria-label': title } as object)}
        data={Array.from({ length: Math.ceil(count / step) }, (_, place) => place * step)}
        keyExtractor={String}
        // The list begins one row earlier, since it fades there.
        initialScrollIndex={Math.max(Math.floor(chosen / step) - 1, 0)}
        // All rows are drawn, so that the keyboard reaches each of them.
        windowSize={21}
        getItemLayout={(_, index) => ({ length: ROW_HEIGHT, offset: index * ROW_HEIGHT, index })}
        renderItem={({ item, index }) => (
          <Choice
            {...setTestID(testId && `${testId}-${index}`)}
            role="option"
            aria-selected={item === chosen}
            aria-label={getLabel(item)}
            autoFocus={autoFocus && item === Math.max(chosen, 0)}
            onPress={() => onChoose(item)}
            style={[styles.row, item === chosen && styles.chosen]}
          >
            <Text type="caption" align="center">
              {getLabel(item)}
            </Text>
          </Choice>
        )}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  lists: { flexDirection: 'row', flexShrink: 1 },
  /** Level with the first row of the lists. */
  colon: { justifyContent: 'center', height: ROW_HEIGHT },
  column: { flex: 1 },
  title: { paddingVertical: 4, fontWeight: 'bold' },
  row: {
    justifyContent: 'center',
    height: ROW_HEIGHT,
    marginHorizontal: 20,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: theme.colors.transparent,
  },
  chosen: { borderColor: theme.colors.main },
});
