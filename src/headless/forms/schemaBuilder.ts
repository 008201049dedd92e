import * as yup from 'yup';
import { dateTime } from '~/core/dateTime';
import { numberOf } from '~/core/helpers/numbers';
import { getGlobalT, type TextKey } from '~/i18n';

// The schema library, with rules and messages of our own.
export * from 'yup';

declare module 'yup' {
  interface NumberSchema<TType, TContext, TDefault, TFlags> {
    /** A duration in minutes: more than zero, or empty. The label names the field in messages. */
    time(label: string): NumberSchema<TType | null, TContext, TDefault, TFlags>;
    /** A whole number above zero, or empty. */
    positiveNumber(label: string): NumberSchema<TType | null, TContext, TDefault, TFlags>;
    /** A number above zero, or empty. */
    decimal(label: string): NumberSchema<TType | null, TContext, TDefault, TFlags>;
  }
  interface StringSchema {
    /** "00" to "23" */
    hours(): this;
    /** "00" to "59" */
    minutes(): this;
  }
}

/** Looks the text up at each validation, since the language may have changed after the schema was built. */
const message =
  (key: TextKey) =>
  <Params extends yup.MessageParams>(params: Params) =>
    getGlobalT()(key, { ...(params as object), path: params.label ?? params.path });

const toDate = (limit: Date | string) => dateTime(limit).toDateFormat();

const required = message('validation:mixed.required');
const invalid = message('validation:mixed.invalidFormat');
const noNumber = message('validation:number.integer');
const characters = message('validation:string.length');

// Every rule of the library needs a line here. Its own texts are English and written for developers.
yup.setLocale({
  mixed: {
    default: invalid,
    required,
    defined: required,
    notNull: required,
    oneOf: invalid,
    notOneOf: params => message('validation:number.notEqual')({ ...params, notEqual: params.values }),
    notType: params => (params.type === 'number' ? noNumber : invalid)(params),
  },
  string: {
    email: message('validation:string.email'),
    length: characters,
    lowercase: message('validation:string.lowercase'),
    max: message('validation:string.max'),
    min: message('validation:string.min'),
    uppercase: message('validation:string.uppercase'),
    url: message('validation:string.url'),
    matches: invalid,
    trim: invalid,
    uuid: invalid,
    datetime: invalid,
    datetime_offset: invalid,
    datetime_precision: invalid,
  },
  number: {
    integer: noNumber,
    lessThan: message('validation:number.lessThan'),
    max: message('validation:number.max'),
    min: message('validation:number.min'),
    moreThan: message('validation:number.moreThan'),
    negative: message('validation:number.negative'),
    positive: message('validation:number.positive'),
  },
  date: {
    max: params => message('validation:date.max')({ ...params, max: toDate(params.max) }),
    min: params => message('validation:date.min')({ ...params, min: toDate(params.min) }),
  },
  boolean: {
    // `isTrue` is for a box that must be ticked.
    isValue: params => (params.value === 'true' ? required : invalid)(params),
  },
  object: { exact: invalid, noUnknown: invalid },
  array: {
    length: characters,
    max: message('validation:array.max'),
    min: message('validation:array.min'),
  },
  tuple: { notType: invalid },
});

/** Reads what people type into a field for numbers, which can stay empty. */
function readTyped(value: unknown, typed: unknown, schema: yup.AnySchema) {
  if (typeof typed !== 'string') return value;
  if (!typed.trim()) return schema.spec.nullable ? null : undefined;
  return numberOf(typed);
}

export const number = () => yup.number().transform(readTyped);

type NumberRule = ReturnType<typeof yup.number>;

const aboveZero = (schema: NumberRule, label: string) =>
  schema.nullable().positive().label(label) as NumberRule;

yup.addMethod(yup.number, 'time', function (label: string) {
  return aboveZero(this, label);
});
yup.addMethod(yup.number, 'decimal', function (label: string) {
  return aboveZero(this, label);
});
yup.addMethod(yup.number, 'positiveNumber', function (label: string) {
  return aboveZero(this, label).integer();
});
yup.addMethod(yup.string, 'hours', function () {
  return this.matches(/^([01]\d|2[0-3])$/, message('validation:string.hours'));
});
yup.addMethod(yup.string, 'minutes', function () {
  return this.matches(/^[0-5]\d$/, message('validation:string.minutes'));
});
