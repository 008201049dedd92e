import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { CALENDAR_FORMAT, type DateInput, dateTime } from '~/core/dateTime';
import { Calendar } from '~/kit/dates/Calendar';
import { appLook } from '../calendar/look';
import { Icon } from '../Icon';
import { theme } from '../theme';
import { getBorder, hasError } from './InputFrame';
import { PortalField, type PortalFieldProps } from './PortalField';
import { TimePicker } from './TimePicker';

interface Props extends PortalFieldProps {
  /** A time stamp. */
  value?: number | string | null;
  /**
   * Receives the chosen day or time. If the field shows a time, another day keeps it. Otherwise a day gets the present
   * time.
   */
  onChange?: (date: number) => void;
  /** Lets the user choose a time, too. */
  showTime?: boolean;
  /** The last day that can be chosen. */
  maxDate?: DateInput;
}

/** Chooses a day, on demand with a time, in a pop-over. */
export function DatePicker({ value, onChange, showTime = false, maxDate, ...field }: Props) {
  const { type = 'outlined', error, disabled = false } = field;
  // Dates before 1970 are negative.
  const isSet = Boolean(Number(value));
  const date = dateTime(isSet ? Number(value) : undefined);
  const day = date.format(CALENDAR_FORMAT);
  const [first] = useState(isSet ? date : undefined);
  /** What shows as it did at first is the first value again. So the form knows that nothing has changed. */
  const choose = (at: typeof date) =>
    onChange?.((first?.isSame(at, showTime ? 'minute' : 'day') ? first : at).valueOf());
  const changeDay = (pressed: string) => {
    const time = showTime ? date : dateTime();
    choose(dateTime(pressed).hour(time.hour()).minute(time.minute()).second(time.second()));
  };
  const changeTime = (time: number) => {
    const picked = dateTime(time);
    // A time that the clocks leave out on this day comes from the day before.
    choose(picked.isSame(date, 'day') ? picked : date.hour(picked.hour()).minute(picked.minute()));
  };
  const text = isSet ? (showTime ? date.toDateTimeFormat() : date.toDateFormat()) : '';
  return (
    <PortalField
      {...field}
      text={text}
      textType="label"
      icon="calendar-today"
      look={type === 'contained' ? styles.contained : getBorder(hasError(error), disabled)}
      minWidth={300}
      maxHeight={showTime ? 440 : 400}
    >
      <ScrollView>
        {showTime && (
          <View style={styles.time}>
            <TimePicker
              useLocalFormat
              position="FULL_FRAME"
              // A time stamp near 1970 would count as a number of minutes.
              value={isSet ? date : value}
              error={error?.hours ?? error?.minutes}
              onChange={changeTime}
            />
          </View>
        )}
        <Calendar
          day={day}
          look={appLook}
          markedDates={isSet ? { [day]: selected } : undefined}
          maxDay={maxDate === undefined ? undefined : dateTime(maxDate).format(CALENDAR_FORMAT)}
          onDayPress={changeDay}
          renderArrow={direction => (
            <Icon name={`chevron-${direction}`} size={18} color="grey700" style={styles.arrow} />
          )}
        />
      </ScrollView>
    </PortalField>
  );
}

const { colors } = theme;

const selected = {
  selected: true,
  selectedColor: colors.main,
  selectedTextColor: colors.white,
  disableTouchEvent: true,
};

const styles = StyleSheet.create({
  contained: { borderWidth: 0 },
  time: { padding: 8 },
  arrow: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 30,
    height: 30,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: colors.grey300,
  },
});
