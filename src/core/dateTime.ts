import dayjs, { type Dayjs } from 'dayjs';
import customParseFormat from 'dayjs/plugin/customParseFormat';
import duration, { type Duration } from 'dayjs/plugin/duration';
import isBetween from 'dayjs/plugin/isBetween';
import isToday from 'dayjs/plugin/isToday';
import relativeTime from 'dayjs/plugin/relativeTime';
import { getGlobalT } from '~/i18n';
import { store } from './store';
import { timeZones } from './timeZones';

/** The format of a day's key, for calendars and lists by day. These keys sort like the days. */
export const CALENDAR_FORMAT = 'YYYY-MM-DD';

/** A date, a time stamp or a text. A number below 100,000,000,000 is a number of minutes, as time fields store it. */
export type DateInput = number | string | Date | Dayjs;

/**
 * The date library's value for the input, or for now if there is none. It has the library's methods and those below,
 * which use the user's formats and language.
 */
export function dateTime(input?: DateInput, format?: string): Dayjs {
  // Those before 1970 are negative. A text with fewer digits is a date, such as 20260131.
  const isStamp = typeof input === 'string' && !format && Math.abs(Number(input)) >= 1e8;
  const value = dayjs(isStamp ? Number(input) : input, format);
  if (typeof input !== 'object') value.$given = input ?? '';
  return value;
}

interface Operations {
  getFormat(): { date: string; time: string };
  /** The date in the user's format. Names of months can be in another language than the app's. */
  toDateFormat(language?: string): string;
  toTimeFormat(part?: 'hours' | 'minutes', pattern?: string): string;
  toDateTimeFormat(): string;
  /** The given minutes, or the time of day of a date. */
  getTimeDuration(): Duration;
  /** This day when its clocks show the time of day of the other value, which can also be a number of minutes. */
  atTime(time: DateInput): Dayjs;
  /** The given minutes as a time of today; a date stays as it is. */
  normalize(): Dayjs;
  /** The duration on a clock: 01:30 */
  getFormatedDuration(): string;
  /** The duration in words, 1h 30min, in the app's language or another one. */
  getTotalDuration(language?: string): string;
  /** Whole minutes between now and the normalised value. */
  getDurationDiff(): number;
  /** Today, tomorrow, yesterday or the date; the long form names weekday and month. */
  getCalendarDay(long?: boolean): string;
  /** Reads the text given by the user's date format. */
  fromFormat(): Dayjs;
  getTZOffset(): string;
  getTimeZone(): string;
}

declare module 'dayjs' {
  interface Dayjs extends Operations {
    /** The text or number it was made from. */
    $given?: string | number;
  }
}

const firstStamp = 1e11;

/** The minutes that the value was made from. Undefined for a date, NaN for an input that is neither. */
function givenMinutes({ $given }: Dayjs) {
  const given = $given === '' ? Number.NaN : Number($given ?? firstStamp);
  return given >= firstStamp ? undefined : given;
}

/**
 * Where clocks go forward at midnight, a day begins at 01:00. So minutes can't be counted from its start. Those of another
 * day are less than 0 or more than a day has.
 */
function atMinutes(day: Dayjs, minutes: number) {
  const hours = Math.floor(minutes / 60);
  return day.hour(hours).minute(minutes - hours * 60);
}

function normalize(value: Dayjs, now: Dayjs) {
  const minutes = givenMinutes(value);
  if (minutes === undefined && value.isValid()) return value;
  return minutes === undefined || Number.isNaN(minutes) ? now : atMinutes(now, minutes);
}

const operations: Operations & ThisType<Dayjs> = {
  getFormat() {
    const { DateFormat, TimeFormat } = store.getState().app.user.Settings ?? {};
    return { date: DateFormat || 'DD/MM/YYYY', time: TimeFormat || 'HH:mm' };
  },

  toDateFormat(language) {
    // The date library's names of languages are in lower case.
    const named = language ? this.locale(language.toLowerCase()) : this;
    return named.format(this.getFormat().date);
  },

  toTimeFormat(part, pattern) {
    const format = pattern || this.getFormat().time;
    if (!part) return this.format(format);
    // Text in brackets isn't part of the time, as in "HH[h]mm". The half of the day belongs to the hours.
    const places = format.replace(/\[.*?\]/g, '').match(part === 'minutes' ? /m+/ : /h+|\s*a$/gi);
    return this.format(places?.join('') || (part === 'minutes' ? 'mm' : 'HH'));
  },

  toDateTimeFormat() {
    const { date, time } = this.getFormat();
    return this.format(`${date} - ${time}`);
  },

  getTimeDuration() {
    const minutes = givenMinutes(this) ?? this.hour() * 60 + this.minute();
    return dayjs.duration(minutes || 0, 'minutes');
  },

  atTime(time) {
    const given = dateTime(time);
    // Where an hour comes twice, the library would answer the first one. So a time of this day stays.
    if (givenMinutes(given) === undefined && given.isSame(this, 'day'))
      return dayjs(Math.floor(given.valueOf() / 60_000) * 60_000);
    return atMinutes(this.startOf('day'), given.getTimeDuration().asMinutes());
  },

  normalize() {
    return normalize(this, dayjs());
  },

  getFormatedDuration() {
    if (Number.isNaN(this.$given)) return '00:00';
    const time = this.getTimeDuration();
    // Any day on which the clocks don't change.
    return dayjs('2000-01-01').hour(time.hours()).minute(time.minutes()).toTimeFormat();
  },

  getTotalDuration(lng) {
    if (Number.isNaN(this.$given)) return '00:00';
    const minutes = Math.trunc(this.getTimeDuration().asMinutes());
    return getGlobalT()('commons:hrs', { h: Math.trunc(minutes / 60), min: minutes % 60, lng });
  },

  getDurationDiff() {
    const now = dayjs();
    return Math.abs(now.diff(normalize(this, now), 'minute'));
  },

  getCalendarDay(long) {
    const t = getGlobalT();
    const days = Math.round(this.startOf('day').diff(dayjs().startOf('day'), 'day', true));
    if (days === 0) return t('cards:times.today');
    if (days === 1) return t('cards:times.tomorrow');
    if (days === -1) return t('cards:times.yesterday');
    return long ? this.format('dddd, DD. MMMM') : this.toDateFormat();
  },

  fromFormat() {
    return dateTime(this.$given, this.getFormat().date);
  },

  getTZOffset() {
    const hours = -new Date().getTimezoneOffset() / 60;
    return hours < 0 ? `${hours}` : `+${hours}`;
  },

  getTimeZone() {
    const offset = new Date().getTimezoneOffset();
    return Object.entries(timeZones).find(([, minutes]) => minutes === offset)?.[0] ?? 'UTC';
  },
};

dayjs.extend(customParseFormat);
dayjs.extend(duration);
dayjs.extend(isBetween);
dayjs.extend(isToday);
dayjs.extend(relativeTime);
dayjs.extend((_, { prototype }) => {
  Object.assign(prototype, operations);
  const { endOf } = prototype;
  // Where clocks go back at midnight, the last hour of a day comes twice. The library's day ends with the first one.
  prototype.endOf = function (unit) {
    if (unit !== 'day') return endOf.call(this, unit);
    return this.add(1, 'day').startOf('day').subtract(1, 'millisecond');
  };
});
