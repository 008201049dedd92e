import { get } from 'react-hook-form';
import { numberOf } from '~/core/helpers/numbers';
import { getGlobalT } from '~/i18n';
import type { AnyControl } from './useForm';

/**
 * The rule of a field for numbers that no schema describes. With it the form isn't submitted before the field is empty or
 * contains a number. What the form began with can stay.
 */
export const numberRule = (control: AnyControl, name: string, label = '') => ({
  validate(value?: string | string[]) {
    const isHeld = String(value) === String(get(control._defaultValues, name));
    const isRead = [value || []].flat().every(text => !Number.isNaN(numberOf(text)));
    return isHeld || isRead || getGlobalT()('validation:number.integer', { path: label }).trim();
  },
});
