import { type DateInput, dateTime } from '~/core/dateTime';
import { numberOf } from '~/core/helpers/numbers';
import { getGlobalT, type TextKey, writeNumber } from '~/i18n';
import { type ChecklistQuestion, contentOf } from './document';

type Limited = Pick<ChecklistQuestion, 'type' | 'validation' | 'number'>;

/** What is wrong with a number or a date. Undefined if nothing is, or if there is no answer yet. */
export function findAnswerError(question: Limited, value = ''): string | undefined {
  if (!value) return undefined;
  const content = contentOf[question.type];
  if (content === 'number') return validateNumber(question, value);
  return content === 'day' ? validateDate(question, value) : undefined;
}

/** Without the name of the field, since the message is below its title. */
const message = (key: TextKey, values?: object) => getGlobalT()(key, { path: '', ...values }).trim();

function validateNumber({ validation, number }: Limited, text: string): string | undefined {
  const value = numberOf(text);
  if (Number.isNaN(value)) return message('validation:number.integer');
  if (!validation) return undefined;
  // The decimals are counted in the text, since 1.15 × 100 isn't a whole number.
  const decimals = /\.(\d*[1-9])/.exec(text)?.[1]?.length ?? 0;
  const max = Number(number.maxAmountDecimals ?? 0);
  if (decimals && !number.isFloat) return message('validation:number.integer');
  if (decimals > max) return message('validation:other.maxDigits', { max });
  const [least, most] = [numberOf(validation.lowerLimit), numberOf(validation.upperLimit)];
  if (least && value < least) return message('validation:number.min', { min: least });
  if (most && value > most) return message('validation:number.max', { max: most });
  return undefined;
}

function validateDate({ validation }: Limited, text: string): string | undefined {
  const { lowerLimit, upperLimit, relativeToDate } = validation ?? {};
  const date = dateTime(Number(text));
  const today = dateTime().startOf('day');
  const startOf = (limit: DateInput) => dateTime(limit).startOf('day');
  if (Number(lowerLimit) !== 0 && lowerLimit) {
    const min = relativeToDate ? today.atTime(-Number(lowerLimit)) : startOf(lowerLimit);
    if (date.isBefore(min)) return message('validation:date.min', { min: min.toDateFormat() });
  }
  if (Number(upperLimit) !== 0 && upperLimit) {
    // The whole last day is allowed.
    const end = (relativeToDate ? today.atTime(Number(upperLimit)) : startOf(upperLimit)).add(1, 'day');
    if (date.isAfter(end)) return message('validation:date.max', { max: end.toDateFormat() });
  }
  return undefined;
}

/** The allowed range of a number, such as "2 ≤ x ≤ 8". */
export function describeLimits({ type, validation }: Limited): string | undefined {
  if (contentOf[type] !== 'number') return undefined;
  const [least, most] = [numberOf(validation?.lowerLimit), numberOf(validation?.upperLimit)];
  if (!least && !most) return undefined;
  return `${least ? `${writeNumber(least)} ≤ ` : ''}x${most ? ` ≤ ${writeNumber(most)}` : ''}`;
}
