/*
 * Draws one booked time as a card that opens it, followed by a note if a gap comes after it. The
 * list hands in only the time and its place. Overlap, gap and open state are looked up in the
 * store by the id of the time, while its activity and its order are selected from the record
 * itself. The activity then decides how the amount is written: as a check mark, a length, a clock
 * range or a bare number.
 */
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Card, Icon, Row, Tag, Text } from '~/components';
import { setTestID, testIds } from '~/components/testIds';
import { dateTime } from '~/core/dateTime';
import { generateKey, getNumberedTitle } from '~/core/labels';
import type { RootState } from '~/core/store';
import { useTranslation, writeNumber } from '~/i18n';
import { selectAsset, selectAssetTitle } from '~/models/assets/assets';
import {
  ActivityTypes,
  type RecordOf,
  TimeConfirmationField,
  type TimeConfirmationStatus,
  UnitsOfWork,
} from '~/schema';
import { selectActivityOf } from '../models/activities';
import {
  selectIsTimeApprovalEnabled,
  selectOverlappingTimes,
  selectTime,
  selectTimeGaps,
} from '../models/times';
import { getMinutes, isWholeDay } from '../rules/amounts';
import { ActivityIcons, statuses } from './statuses';

type Time = RecordOf<'TimeConfirmation'>;

interface TimeItemProps {
  time: Time;
  /** Its place among the times of its day. */
  index: number;
  onPress: () => void;
}

/** One time, with a warning where it overlaps another one and a note where a gap follows. */
export function TimeItem({ time, index, onPress }: TimeItemProps) {
  // The empty defaults let the lookups below run on an incomplete record. A time without an
  // `OrderId` then counts as one without an order.
  const { TimeConfirmationId: id = '', ActivityType = '', OrderId = '', ChangeControl } = time;
  const needsApproval = useSelector(selectIsTimeApprovalEnabled);
  // Picking one flag out of the map keeps this card from rendering again whenever the overlaps of
  // other times change.
  const overlaps = useSelector((state: RootState) => selectOverlappingTimes(state)[id] === true);
  // Without an entry the gap is 0, and the note below the card is left out.
  const gap = useSelector((state: RootState) => selectTimeGaps(state)[id] ?? 0);
  // With no time selected the left side is undefined. That never equals `id`, which is at least an
  // empty string.
  const isOpen = useSelector((state: RootState) => selectTime(state)?.TimeConfirmationId === id);
  const activity = useSelector((state: RootState) => selectActivityOf(state, time));
  const order = useSelector(({ orders }: RootState) => orders.byId[OrderId]);
  // If the time names an order that the store doesn't hold, the title stays empty. The description
  // of the activity isn't used then, but the bottom row shows it.
  const title = OrderId ? order && getNumberedTitle(OrderId, order) : activity?.Description;
  // The cast hides that a record may have no status or an unknown one. Both give undefined here,
  // and the tag is left out.
  const status = needsApproval ? statuses[ChangeControl?.Status as TimeConfirmationStatus] : undefined;
  // An overlap outranks the activity: the warning replaces its icon. It is red if times need
  // approval, because an overlap then blocks the release in `TimesScreen`, and amber otherwise.
  return (
    <>
      <Card
        type="navigation"
        focused={isOpen}
        onPress={onPress}
        {...setTestID(`${testIds.myTimes.item}-${index}`)}
        style={styles.card}
      >
        <Icon
          name={overlaps ? 'warning' : (ActivityIcons[ActivityType as ActivityTypes] ?? 'clock')}
          color={overlaps ? (needsApproval ? 'red500' : 'amber500') : 'grey500'}
          style={styles.icon}
        />
        <View style={styles.body}>
          <Row justify="space-between" align="flex-start">
            <Text type="body2" numberOfLines={2} style={styles.title}>
              {title ?? ''}
            </Text>
            {status && <StatusTag {...status} />}
          </Row>
          {order && <AssetLine order={order} />}
          <Row justify="space-between">
            <Amount time={time} type={activity?.Type} />
            <Text type="caption" color="grey700" style={styles.activity}>
              {activity?.Description ?? ''}
            </Text>
          </Row>
        </View>
      </Card>
      {gap > 0 && <Gap minutes={gap} />}
    </>
  );
}

function StatusTag({ label, color, background }: (typeof statuses)[TimeConfirmationStatus]) {
  const { t } = useTranslation();
  return <Tag type="contained" label={t(label)} color={color} background={background} />;
}

/** The order's asset, or its location if it has none. */
function AssetLine({ order: { AssetId, AssetLocationId } }: { order: RecordOf<'WorkOrder'> }) {
  // The location also steps in if `AssetId` is set but its asset isn't found.
  const asset = useSelector(
    (state: RootState) => selectAsset(state, AssetId) ?? selectAsset(state, AssetLocationId),
  );
  const title = useSelector((state: RootState) => selectAssetTitle(state, asset?.AssetId));
  // Missing parts are dropped before joining, so no lone dash appears. With neither part the text
  // is empty and the line isn't rendered.
  const text = [asset?.AssetId && generateKey(asset.AssetId), title].filter(Boolean).join(' - ');
  return text ? (
    <Text type="caption" color="grey700" numberOfLines={1}>
      {text}
    </Text>
  ) : null;
}

/** The start and end, the duration or the amount, depending on the activity. */
function Amount({ time, type }: { time: Time; type?: string }) {
  // An overnight stay is a yes or no, not an amount. The empty view keeps the activity at the
  // right edge, since the row spreads its two children apart.
  if (time.ActivityType === ActivityTypes.OVER_NIGHT)
    return time.IsOverNight ? <Icon name="check" size={18} color="main" /> : <View />;
  return <Text type="caption">{describeAmount(time, type)}</Text>;
}

/**
 * The order of the checks matters. With a range activity and `Unit` MIN, 08:00 to 10:00 reads as a
 * clock range. With any other unit the same two hours read as a length.
 */
function describeAmount(time: Time, type?: string): string {
  const { StartDate, EndDate, Duration, Unit } = time;
  const minutes = getMinutes(time);
  // Dropdown activities show a length in any case. Others do so only if their minutes are known
  // and they are not in minutes or fill a whole day.
  if (
    type === TimeConfirmationField.TIME_FIELD_DROPDOWN ||
    (minutes !== undefined && (Unit !== UnitsOfWork.MIN || isWholeDay(time)))
  )
    return dateTime(minutes ?? Duration ?? 0).getTotalDuration();
  // Only times in minutes that don't fill a day get here, so both clock times are worth showing.
  if (minutes !== undefined)
    return `${dateTime(StartDate).toTimeFormat()} - ${dateTime(EndDate).toTimeFormat()}`;
  // No minutes are known here, so the stored number is written as it is, without a unit.
  return writeNumber(Duration);
}

/** A note about a gap between two times of a day. */
function Gap({ minutes }: { minutes: number }) {
  const { t } = useTranslation('commons');
  // For example, 135 minutes become 2 and 15.
  const [h, min] = [Math.trunc(minutes / 60), minutes % 60];
  // A zero part is falsy and drops out: 60 minutes show only the hour, 45 only the minutes.
  const length = [h && t('h', { h }), min && t('min', { min })].filter(Boolean).join(' ');
  return (
    <Card style={styles.card}>
      <Icon name="warning-amber" color="amber500" style={styles.icon} />
      <Text type="caption">{`${length}  ${t('timeGap')}`}</Text>
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { marginHorizontal: 10, marginBottom: 8 },
  icon: { marginRight: 10 },
  body: { flex: 1, gap: 4 },
  title: { flex: 1, marginRight: 8 },
  activity: { flexShrink: 1 },
});
