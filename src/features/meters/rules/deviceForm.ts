import { checkIfReadingValid } from '~/core/helpers/numbers';
import { getGlobalT } from '~/i18n';
import type { UploadFile } from '~/kit/media/uploadFiles';
import type { RecordOf } from '~/schema';
import type { ReplacedDevice } from '../models/deviceReplacement';

export type Register = NonNullable<RecordOf<'Asset'>['Registers']>[number];

/** What the form for a removed or installed device contains. */
export interface DeviceInput {
  /** By register, see `nameOf`. A sync can bring the registers in another order while the form is open. */
  readings: Record<string, string>;
  /** The values outside the limits that the technician has confirmed. */
  confirmed: Record<string, string>;
  isImpossible: boolean;
  reason: string;
  comment: string;
  location: string;
  locationAddition: string;
  images: UploadFile[];
}

export interface DeviceErrors {
  readings: Record<string, { text: string; isLimit?: boolean } | undefined>;
  reason?: string;
  images?: string;
}

/** Names a register, or a reading of it. */
export const nameOf = ({ RegisterNumber = '', Code = '' }: Pick<Register, 'RegisterNumber' | 'Code'>) =>
  `${RegisterNumber} ${Code}`;

/** Makes something for each register. */
export const forEachOf = <Made>(registers: Register[], make: (register: Register, name: string) => Made) =>
  Object.fromEntries(registers.map(register => [nameOf(register), make(register, nameOf(register))]));

/** A stored reading as the technician would type it: with a decimal where the register has any. */
function formatReading(value: number | undefined, { PostDecimal = 0 }: Register): string {
  if (value === undefined || value === null) return '';
  const text = String(value);
  return PostDecimal && !text.includes('.') ? `${text}.0` : text;
}

/** The readings of a stored device, for its registers. */
export const readStored = (registers: Register[], { MeterReadings = [] }: ReplacedDevice) =>
  forEachOf(registers, (register, name) =>
    formatReading(MeterReadings.find(reading => nameOf(reading) === name)?.Value, register),
  );

export const isWithinLimits = (value: string, register: Register) =>
  checkIfReadingValid(Number(value), register);

function checkReading(value: string, register: Register, confirmed: string) {
  const t = getGlobalT('validation:mixed');
  const { PreDecimal = 0, PostDecimal = 0, LowerLimit, UpperLimit, RegisterNumber: path } = register;
  if (!value) return { text: t('required', { path }) };
  const decimals = PostDecimal ? `\\.\\d{1,${PostDecimal}}` : '';
  // A register that doesn't say how many digits it has takes any number.
  const format = PreDecimal ? `^\\d{1,${PreDecimal}}${decimals}$` : '^\\d+(\\.\\d+)?$';
  if (!new RegExp(format).test(value)) return { text: t('invalidFormat', { path }) };
  // A confirmation holds for the value that was confirmed.
  if (isWithinLimits(value, register) || value === confirmed) return undefined;
  return { text: t('notInLimitRange', { lower: LowerLimit, upper: UpperLimit }), isLimit: true };
}

/**
 * Finds what is missing or wrong. Undefined if the device can be stored. A reason is only asked for if the office has given
 * some to choose from.
 */
export function findErrors(
  input: DeviceInput,
  registers: Register[],
  { needsImage, hasReasons }: { needsImage: boolean; hasReasons: boolean },
): DeviceErrors | undefined {
  const t = getGlobalT();
  const errors = {
    readings: forEachOf(registers, (register, name) =>
      input.isImpossible
        ? undefined
        : checkReading(input.readings[name] ?? '', register, input.confirmed[name] ?? ''),
    ),
    reason:
      input.isImpossible && !input.reason && hasReasons
        ? t('validation:mixed.required', { path: t('screens:MeterReadingProcess.readingReason') })
        : undefined,
    images: needsImage && !input.images.length ? t('cards:validation.error.images') : undefined,
  };
  return errors.reason || errors.images || Object.values(errors.readings).some(Boolean) ? errors : undefined;
}

/** The readings as they are stored. What isn't a number is left out, which only happens if nothing checks them. */
export const toMeterReadings = (registers: Register[], readings: DeviceInput['readings']) =>
  registers.map(({ Code, RegisterNumber }) => {
    const text = readings[nameOf({ Code, RegisterNumber })]?.trim();
    const Value = Number(text);
    return { Code, RegisterNumber, ...(text && Number.isFinite(Value) && { Value }) };
  });
