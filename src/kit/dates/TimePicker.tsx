/*
 * Edits one number of minutes with two wheels, one for hours and one for minutes. The pending
 * number from `SheetInput` is split for the wheels on each drawing, and a turn of either one puts
 * it together again with the other's part. The wheels hold no time of their own that would have to
 * be kept in step.
 */
import { View } from 'react-native';
import { dateTime } from '~/core/dateTime';
import { withField } from '~/headless/forms/ControlledField';
import { useTranslation } from '~/i18n';
import { useTranslations } from '../config';
import { type InputProps, useBaseInput } from '../inputs/useBaseInput';
import { Text } from '../primitives/Text';
import { createStylesheet } from '../theme';
import { SheetInput } from './SheetInput';
import { TimeWheel } from './TimeWheel';
import { ABOVE, ITEM_HEIGHT, type TimeType } from './wheel';

interface OwnProps {
  type?: TimeType;
  is24Hours?: boolean;
}

/** Chooses a time of day, in minutes since midnight, or a duration in minutes. */
export const TimePicker = withField((props: InputProps<number> & OwnProps) => {
  const { type = 'time', is24Hours = true } = props;
  const { t } = useTranslation();
  const input = useBaseInput<number, OwnProps>(props);
  const texts = useTranslations().timePicker;
  // A missing value or one that is no number counts as 0, and fractions are cut off: 90.7 becomes
  // 90.
  const duration = Math.trunc(Number(input.value) || 0);
  // A duration has no morning or afternoon, so it ignores `is24Hours`. As a time, 810 is "13:30"
  // or "01:30 PM".
  const pattern = is24Hours || type === 'duration' ? 'HH:mm' : 'hh:mm A';
  // On a day on which no clock is changed.
  const label = dateTime('2000-01-01').minute(duration).format(pattern);
  return (
    <SheetInput input={input} value={duration} icon="watch-later" label={label} texts={texts}>
      {(pending, change) => {
        // 630 gives 10 and 30. Minutes that pass from 59 to 0 don't change the hours. With 1500
        // the hours are 25, and a turn of the minutes keeps them, while a turn of the hours puts
        // the wheel's own number in their place.
        const [hours, minutes] = [Math.trunc(pending / 60), pending % 60];
        return (
          <View style={styles.wheels}>
            <View style={styles.band} />
            <TimeWheel
              label={t('commons:hours')}
              is24Hours={is24Hours}
              type={type}
              value={hours}
              onChange={chosen => change(chosen * 60 + minutes)}
            />
            <Text typography="h5" style={styles.colon}>
              :
            </Text>
            <TimeWheel
              label={t('commons:minutes')}
              numberOfItems={60}
              repeat={3}
              padNumbers
              value={minutes}
              onChange={chosen => change(hours * 60 + chosen)}
            />
          </View>
        );
      }}
    </SheetInput>
  );
});

/**
 * The band marks the row that counts as chosen, `ABOVE` rows below the top of the wheels. It has
 * to use the same constants as `TimeWheel`, or the lines would frame another number than the one
 * reported.
 */
const styles = createStylesheet(({ colors }) => ({
  wheels: { flexDirection: 'row', justifyContent: 'center', alignItems: 'center' },
  band: {
    position: 'absolute',
    top: ABOVE * ITEM_HEIGHT,
    left: 0,
    right: 0,
    height: ITEM_HEIGHT,
    borderTopWidth: 1,
    borderBottomWidth: 1,
    borderColor: colors.grey300,
  },
  colon: { marginBottom: 6 },
}));
