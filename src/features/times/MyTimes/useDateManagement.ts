/*
 * Keeps the month and the chosen days of the calendar as local state and passes each change on to
 * the model `times`. The times loaded there come back through `selectRangeData` and become the
 * dots and the period marked on the calendar.
 */
import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { theme } from '~/components/theme';
import { dateTime } from '~/core/dateTime';
import { mapValues } from '~/core/helpers/lists';
import { store } from '~/core/store';
import { useToday } from '~/hooks/useToday';
import { selectIsTimeApprovalEnabled, selectRangeData } from '../models/times';
import { type ChosenDays, markPeriod, markStatuses, pressDay } from '../rules/chosenDays';
import { statuses } from './statuses';

const dotColors = mapValues(statuses, ({ color }) => theme.colors[color]);

/**
 * True for `{ end: day }` and for a period that starts and ends on `day`, but not for a longer
 * one.
 */
const isOnly = ({ start, end }: ChosenDays, day: number) => end === day && (start ?? day) === day;

/** The month and the days chosen on the calendar, with their marks. Their times are in the model `times`. */
export function useDateManagement() {
  const [month, setMonth] = useState(Date.now);
  const today = dateTime(useToday()).valueOf();
  const [days, setDays] = useState<ChosenDays>({ end: today });
  const [lastToday, setLastToday] = useState(today);
  // Setting state while rendering makes React render again at once, before the old day is shown.
  // Noting the new day first ends the repetition.
  if (lastToday !== today) {
    setLastToday(today);
    // Other days and periods stay chosen.
    if (isOnly(days, lastToday)) setDays({ end: today });
  }
  const times = useSelector(selectRangeData);
  const needsApproval = useSelector(selectIsTimeApprovalEnabled);

  useEffect(() => {
    const { start, end } = days;
    // A single day has no `start`, so it is sent as a period from `end` to `end`.
    store.dispatch.times.setDays(end === undefined ? undefined : { start: start ?? end, end });
    store.dispatch.times.getTimeRange(month);
  }, [days, month]);

  const dots = markStatuses(times, needsApproval, dotColors);
  const markedDates = markPeriod(days, dots, { color: theme.colors.light, frameColor: theme.colors.main });
  return {
    today,
    isTodayChosen: isOnly(days, today),
    markedDates,
    setMonth,
    toggleDay: (day: number) => setDays(chosen => pressDay(chosen, day)),
  };
}
