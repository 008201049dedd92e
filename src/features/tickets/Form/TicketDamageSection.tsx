/*
 * Shows the damage fields of the ticket's form in one card. The settings decide if the card
 * appears at all, and `rules` decide field by field what is shown and what can be changed. The
 * inputs write to the form through `control`; only the breakdown flag is read back, as it opens
 * the field for the duration.
 */
import { useState } from 'react';
import { useWatch } from 'react-hook-form';
import { StyleSheet, View } from 'react-native';
import { Card } from '~/components';
import { FormInputs } from '~/components/form';
import { useTranslation } from '~/i18n';
import type { TicketCodes } from '~/models/tickets/ticketCodes';
import type { TicketForm } from '~/models/tickets/ticketFields';
import { itemsVisible } from '~/models/tickets/ticketSettings';
import type { RecordOf } from '~/schema';
import { CodePicker } from './CodePicker';
import type { FieldRules } from './fieldRules';

const { Checkbox, DatePicker, Form, NumberInput } = FormInputs;

interface TicketDamageSectionProps {
  control: TicketForm['control'];
  rules: FieldRules;
  settings?: RecordOf<'TicketSettings'>;
  locations: TicketCodes['Damage.Location'];
}

/** Where and when the damage occurred, and how long the asset failed. */
export function TicketDamageSection({ control, rules, settings, locations }: TicketDamageSectionProps) {
  const { isShown, isDisabled } = rules;
  const { t } = useTranslation('screens');
  // `Date.now` is passed and not called, so it runs once and the value stays the same in later
  // renders. It is the latest start of the damage that the picker is given.
  const [openedAt] = useState(Date.now);
  const hasBreakDown = useWatch({ control, name: 'Damage.HasBreakDown' });
  // Has to stay below the hooks, since React needs the same hooks in each render, also when the
  // settings change in between.
  if (!itemsVisible(settings, 'Damage')) return null;
  // The two dates name each other in `deps`, so a change of one validates the other as well;
  // otherwise an error there could outlive its cause.
  return (
    <Card dir="column" style={styles.card}>
      <View style={styles.fields}>
        {isShown('Damage.Location') && (
          <Form control={control} name="Damage.Location">
            <CodePicker
              label={t('Ticket.location')}
              groups={locations}
              disabled={isDisabled('Damage.Location')}
            />
          </Form>
        )}
        {isShown('Damage.StartDate') && (
          <Form control={control} name="Damage.StartDate" rules={{ deps: 'Damage.EndDate' }}>
            <DatePicker
              showTime
              label={t('Times.damageStartDate')}
              maxDate={openedAt}
              disabled={isDisabled('Damage.StartDate')}
            />
          </Form>
        )}
        {isShown('Damage.EndDate') && (
          <Form control={control} name="Damage.EndDate" rules={{ deps: 'Damage.StartDate' }}>
            <DatePicker showTime label={t('Times.damageEndDate')} disabled={isDisabled('Damage.EndDate')} />
          </Form>
        )}
        {isShown('Damage.HasBreakDown') && (
          <Form control={control} name="Damage.HasBreakDown">
            <Checkbox label={t('Ticket.damage.hasBreakdown')} disabled={isDisabled('Damage.HasBreakDown')} />
          </Form>
        )}
        {isShown('Damage.BreakdownDuration') && hasBreakDown && (
          <Form control={control} name="Damage.BreakdownDuration">
            <NumberInput
              label={t('Ticket.damage.breakdownDuration')}
              disabled={isDisabled('Damage.BreakdownDuration')}
            />
          </Form>
        )}
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { paddingVertical: 12 },
  fields: { gap: 20, paddingTop: 8 },
});
