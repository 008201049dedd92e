/*
 * Holds the values of one ticket form and adapts its rules to the chosen type. The watched type
 * selects the settings and the allowed priorities, and these, with the available codes and
 * organizations, rebuild the validation schema. For a new ticket, a change of type also clears a
 * priority that the type doesn't allow and fills empty damage dates. The result is the form itself
 * together with the settings, priorities and codes.
 */
import { useEffect, useMemo } from 'react';
import { useSelector } from 'react-redux';
import { useForm } from '~/components/form';
import type { RootState } from '~/core/store';
import { selectUserOrganizations } from '~/models/people/organization';
import type { TicketFormValues } from '~/models/tickets/ticketFields';
import { type CreationType, hasField, selectTicketSettings } from '~/models/tickets/ticketSettings';
import { selectPriorities } from '~/models/types/priority';
import type { PreparedForm } from './prepareForm';
import { buildTicketValidationSchema } from './schema';
import { proposeDamageDates } from './startValues';
import { useTicketCodes } from './useTicketCodes';

/**
 * The form of one ticket. It is filled once. When the user chooses another type, only what this type doesn't allow is
 * dropped.
 */
export function useTicketForm(
  { opened, statusTypes, values: start, untouched }: PreparedForm,
  creationType: CreationType,
) {
  const isNew = !opened;
  const form = useForm<TicketFormValues>({ mode: 'all', defaultValues: start });
  const { control, formState, getValues, resetField, setValue, trigger, updateSchema, watch } = form;
  const { errors } = formState;
  const type = watch('TicketType');
  const settings = useSelector((state: RootState) => selectTicketSettings(state, type, creationType));
  const allowed = useSelector((state: RootState) => state.ticketTypes[type]?.Priorities);
  const all = useSelector((state: RootState) => selectPriorities(state));
  // While the type has no record in the store, allowed is undefined and the list stays empty.
  const priorities = useMemo(() => all.filter(({ value }) => allowed?.includes(value)), [all, allowed]);
  const hasOrganizations = useSelector((state: RootState) => selectUserOrganizations(state).length > 0);
  const codes = useTicketCodes(control, creationType);
  const hasLocations = codes['Damage.Location'].length > 0;

  useEffect(() => {
    // These fields have nothing to choose from at the moment. The schema gets a function that
    // answers true for them and false for a name outside this map.
    const lacking: Record<string, boolean> = {
      'Details.Status': !statusTypes.length,
      'Details.Priority': !priorities.length,
      'Details.Organization': !hasOrganizations,
      'Damage.Location': !hasLocations,
    };
    updateSchema(buildTicketValidationSchema(settings, untouched, field => !!lacking[field]));
  }, [settings, untouched, statusTypes, priorities, hasOrganizations, hasLocations, updateSchema]);

  useEffect(() => {
    // An opened ticket keeps its stored priority and dates, even if its type no longer allows
    // them.
    if (!isNew || !type) return;
    const { Damage, Details } = getValues();
    // Without a loaded list of allowed priorities nothing can be judged, so the value stays until
    // the list arrives and the effect runs again.
    if (hasField('Details.Priority', settings) && allowed && !allowed.includes(Details.Priority))
      setValue('Details.Priority', '');
    const proposed = proposeDamageDates(settings);
    for (const name of ['StartDate', 'EndDate'] as const) {
      // A date that is already there stays, whether the user entered it or an earlier type
      // proposed it.
      if (Damage[name]) continue;
      setValue(`Damage.${name}`, proposed[name]);
      // The form library would otherwise count it among the user's input.
      resetField(`Damage.${name}`, { defaultValue: proposed[name] });
    }
  }, [type, settings, allowed, isNew, getValues, resetField, setValue]);

  // Checks the duration again only if it already shows an error, so the answer alone doesn't bring
  // up a new one.
  const hasBreakDown = watch('Damage.HasBreakDown');
  // biome-ignore lint/correctness/useExhaustiveDependencies: another answer may correct the error of the duration
  useEffect(
    () => void (errors.Damage?.BreakdownDuration && trigger('Damage.BreakdownDuration')),
    [hasBreakDown],
  );

  return { ...form, settings, priorities, codes };
}
