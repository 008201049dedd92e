/*
 * Checks which amount the form proposes when a running time is booked: the three measured hours
 * for an activity in hours, and nothing for one in kilometres.
 */
import { expect, test } from 'vitest';
import { ActivityTypes } from '~/schema';
import type { Activity } from './useActivities';
import { getActivityValues } from './values';

const HOUR = 3_600_000;

test.each([
  ['H', 'OWN', 3],
  ['KM', 'OWN', ''],
  ['KM', ActivityTypes.DRIVEN_TO, ''],
])(
  'an amount of %s to book for the timer is only proposed if it was measured',
  (Unit, ActivityType, Duration) => {
    const activity = { ActivityType, Type: 'TIME_FIELD_NUMBER', Unit } as Activity;
    const capture = { activityType: '1', since: HOUR, until: 4 * HOUR };
    // The timer ran from hour 1 to hour 4, so 180 minutes are measured and proposed as 3 in hours.
    // With no former activity the type differs, so the result includes a Duration.
    expect(getActivityValues(activity, undefined, capture).Duration).toBe(Duration);
  },
);
