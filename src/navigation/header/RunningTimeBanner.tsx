/*
 * Draws a thin strip with the running time while the store has a timer, and nothing otherwise. The
 * status picks the text, with "work" for those not in `texts`, and the duration runs from
 * `timestamp` to `endedAt` or, without an end, to the current time.
 */
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Text } from '~/components';
import { theme } from '~/components/theme';
import { dateTime } from '~/core/dateTime';
import { LONGEST_TIME } from '~/core/helpers/times';
import type { RootState } from '~/core/store';
import { useNow } from '~/hooks/useNow';
import { useTranslation } from '~/i18n';
import type { MobileStatuses } from '~/schema';

/** Texts for travel, preparation and post-processing. */
const texts: { [Status in MobileStatuses]?: 'travel' | 'prepration' | 'postprocessing' } = {
  TRAVEL_TO: 'travel',
  TRAVEL_BACK: 'travel',
  PREPARATION: 'prepration',
  POSTPROCESSING: 'postprocessing',
};

/** The height of the banner, unless texts are large. */
export const BANNER_HEIGHT = 16;

/**
 * Either value is enough. `NavigationHeader` uses the same selector to lower its bar from 64 to
 * 48, so both must agree on when the banner shows.
 */
export const selectHasBanner = ({ time }: RootState) => Boolean(time.status || time.timestamp);

/** Shows what the running timer measures and for how long it has run. */
export function RunningTimeBanner() {
  const { t } = useTranslation('screens:TimeCapture.notification');
  const { status, timestamp, endedAt } = useSelector(({ time }: RootState) => time);
  const now = useNow(30_000);
  // Returns only after the last hook, so that their order is the same in each render.
  if (!useSelector(selectHasBanner)) return null;
  return (
    <View style={styles.banner}>
      <Text type="caption" color="white" align="center" style={styles.text}>
        {t((status && texts[status]) ?? 'work', { duration: getDuration(endedAt ?? now, timestamp) })}
      </Text>
    </View>
  );
}

/**
 * Counts whole minutes: 80 minutes and 59 seconds give 80. A start ahead of the clock counts by
 * its distance, so the result is never negative. Without a start it is zero, and from
 * `LONGEST_TIME - 1` minutes on it stays at 23:59.
 */
function getDuration(now: number, start?: number) {
  if (!start) return '00:00';
  const minutes = Math.floor(Math.abs(now - start) / 60_000);
  return minutes < LONGEST_TIME - 1 ? dateTime(minutes).getTotalDuration() : '23:59';
}

const styles = StyleSheet.create({
  banner: { justifyContent: 'center', minHeight: BANNER_HEIGHT, backgroundColor: theme.colors.main },
  text: { fontWeight: '600' },
});
