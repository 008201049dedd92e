import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { schemaBuilder } from '~/components/form';
import { store } from '~/core/store';
import { getGlobalT } from '~/i18n';
import { selectMobileSettingsProductConfirmationEF } from '~/models/settings/mobileSettings';
import { toNumber } from '../rules/ledger';

const { mixed, object } = schemaBuilder;

export type OwnField = NonNullable<ReturnType<typeof selectMobileSettingsProductConfirmationEF>>[number];

const none: OwnField[] = [];

/** The fields that the customer has defined for the lines of parts. */
export function useOwnFields(): OwnField[] {
  useEffect(() => {
    store.dispatch.extensionField.getExtensionField('ProductConfirmation');
  }, []);
  return useSelector(selectMobileSettingsProductConfirmationEF) ?? none;
}

/** Required fields are only asked for where there is a quantity. A unit with a serial number has none, and is always one. */
export function getOwnFieldRules(fields: OwnField[]) {
  const isFilled = mixed().test(
    'required',
    getGlobalT()('commons:forms.typeError.required'),
    (value, { from }) => {
      const { quantity = 1 }: { quantity?: unknown } = from?.[1]?.value ?? {};
      return !toNumber(quantity) || [value].flat().some(Boolean);
    },
  );
  const required = fields.filter(({ isRequired }) => isRequired);
  return object(Object.fromEntries(required.map(({ Property }) => [Property, isFilled])));
}
