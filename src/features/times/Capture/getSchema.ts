/*
 * Builds the validation schema of the time form from the rules that hold for any time and, once an
 * activity is chosen, the rules of that activity.
 */
import { schemaBuilder } from '~/components/form';
import { getGlobalT } from '~/i18n';
import { fieldSchema } from '../rules/fieldSchema';
import type { selectVisibleFields } from './extensionFields';
import type { Activity } from './useActivities';

const { mixed, number, object, string } = schemaBuilder;

interface Needs {
  activity?: Activity;
  hasTasks: boolean;
  isCapture: boolean;
  isShort: boolean;
  isUntouched: boolean;
  fields: ReturnType<typeof selectVisibleFields>;
}

/** The rules for the values of the chosen activity. */
export function getSchema({ activity, hasTasks, fields, ...kind }: Needs) {
  const t = getGlobalT();
  const mandatory = fields.filter(({ isMandatory }) => isMandatory);
  // `flat` treats single values and lists alike, and one truthy entry is enough. ['', 'a'] passes,
  // while undefined, '' and [] fail.
  const filled = mixed().test('required', t('commons:forms.typeError.required'), value =>
    [value].flat().some(Boolean),
  );
  // A task is required just when there are tasks to choose from.
  const base = object({
    Date: number().required().label(t('screens:TimeCapture.date')),
    TaskId: hasTasks ? string().required().label(t('screens:TimeCapture.task')) : string(),
    extensions: object(Object.fromEntries(mandatory.map(({ definition }) => [definition.Property, filled]))),
  });
  return activity ? base.concat(fieldSchema({ ...activity, ...kind })) : base;
}
