/*
 * Shows one booking as a card that can be pressed. The person or tool and, where they mean
 * something, the start and end stand on the left; the activity and the amount stand on the right.
 * The activity is looked up in the settings by order, type and whether a tool is booked, and its
 * type helps to decide if the times are shown. The amount is worked out from the booking alone, so
 * it still appears when the activity isn't found.
 */
import type { ComponentProps } from 'react';
import { StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import { Card, Column, Icon, Row, Text } from '~/components';
import { dateTime } from '~/core/dateTime';
import { isDistance } from '~/core/helpers/times';
import type { RootState } from '~/core/store';
import type { IconName } from '~/headless/Glyph';
import { type Translate, useTranslation, writeNumber } from '~/i18n';
import { selectUserName } from '~/models/people/users';
import { selectActivityType } from '~/models/types/activityTypes';
import { ActivityTypes, type RecordOf, TimeConfirmationField } from '~/schema';
import { selectToolTitle } from '../../tools/models/tools';
import { getMinutes } from '../rules/amounts';

type Time = RecordOf<'TimeConfirmation'>;

const { TRAVEL_TO, TRAVEL_BACK, DRIVEN_TO, DRIVEN_BACK, PAUSED, OVER_NIGHT, PREPARATION } = ActivityTypes;

/**
 * Activities that aren't listed here get the clock.
 */
const icons: { [Activity in string]?: IconName } = {
  [TRAVEL_TO]: 'car',
  [TRAVEL_BACK]: 'car',
  [DRIVEN_TO]: 'gas-station',
  [DRIVEN_BACK]: 'gas-station',
  [PAUSED]: 'cup',
  [OVER_NIGHT]: 'moon-waning-crescent',
  [PREPARATION]: 'progress-clock',
};

/**
 * The card sets its type and children itself, so callers can't pass them. Everything else, such as
 * onPress and focused, goes through to Card.
 */
interface TimeCardProps extends Omit<ComponentProps<typeof Card>, 'type' | 'children'> {
  time: Time;
}

/** A booking in a list: whose time it is, for what, when and how long. */
export function TimeCard({ time, ...rest }: TimeCardProps) {
  const { t } = useTranslation('commons');
  const { ActivityType = '', OrderId, StartDate, EndDate, ToolId, Unit, UserId } = time;
  const name = useSelector((state: RootState) =>
    ToolId ? selectToolTitle(state, ToolId) : selectUserName(state, UserId),
  );
  const activity = useSelector((state: RootState) =>
    selectActivityType(state, OrderId, ActivityType, Boolean(ToolId)),
  );
  // For most tools the app only asks for a duration, and stores an end one millisecond after the start. The office can enter both.
  const hasTimes =
    activity?.Type === TimeConfirmationField.TIME_FIELD_RANGE ||
    (Boolean(ToolId) && Number(EndDate) > Number(StartDate) + 1);
  // Tool time in minutes and distances driven keep the icon of their activity; other amounts of a
  // tool get the machine icon.
  const isMachine = Boolean(ToolId) && Unit !== 'MIN' && !isDistance(ActivityType);
  return (
    <Card {...rest} type="navigation">
      <Icon
        name={isMachine ? 'precision-manufacturing' : (icons[ActivityType] ?? 'clock')}
        size={20}
        style={styles.icon}
      />
      <Row align="flex-start" justify="space-between" style={styles.texts}>
        <Column style={styles.half}>
          <Text type="body2" color="grey700">
            {name}
          </Text>
          {hasTimes && (
            <Text type="body2">
              {[StartDate, EndDate].map(moment => dateTime(moment).toTimeFormat()).join(' - ')}
            </Text>
          )}
        </Column>
        <Column style={styles.half}>
          <Text type="body2" color="grey700" align="right">
            {activity?.Description}
          </Text>
          <Text type="body2" align="right">
            {getAmount(time, t)}
          </Text>
        </Column>
      </Row>
    </Card>
  );
}

/** The duration or the distance. A night has neither. */
function getAmount(time: Time, t: Translate<'commons'>): string {
  const { ActivityType, Duration = '' } = time;
  if (ActivityType === OVER_NIGHT) return '';
  if (isDistance(ActivityType)) return t('km', { km: writeNumber(Duration) });
  const minutes = getMinutes(time);
  // An amount that can't be expressed in minutes is written as the plain number it was stored as.
  return minutes === undefined ? writeNumber(Duration) : dateTime(minutes).getTotalDuration();
}

const styles = StyleSheet.create({
  icon: { marginRight: 10 },
  texts: { flex: 1, gap: 10 },
  half: { flex: 1 },
});
