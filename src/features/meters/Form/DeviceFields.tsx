/*
 * Draws the form that the removal and installation screens share, working on the object that
 * useDeviceForm returns. The inputs keep nothing here: they show `form.input` and hand each edit
 * to `form.change`, which lays it over what is stored. Errors travel the other way, from
 * `form.errors` to the field they belong to. The caller decides what saving means through
 * `onSubmit`, and can add its own cards through `children`.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Button, Card, KeyboardAwareScrollView } from '~/components';
import { FormInputs } from '~/components/form';
import { Spinner } from '~/components/Spinner';
import { useTranslation } from '~/i18n';
import { Upload } from '~/kit';
import { selectReadingNotes } from '~/models/types/readingNotes';
import { nameOf } from '../rules/deviceForm';
import { Facts } from './Facts';
import { RegisterField } from './RegisterField';
import type { DeviceForm } from './useDeviceForm';

const { Checkbox, Picker, TextArea, TextInput } = FormInputs;

interface DeviceFieldsProps {
  /**
   * Made by the calling screen, so the code that saves and the fields shown here work on the same
   * input.
   */
  form: DeviceForm;
  /**
   * Disables the inputs and also takes the submit button away.
   */
  isLocked: boolean;
  /** A device that is taken out shows where it was. Its registers may be impossible to read. */
  isRemoval?: boolean;
  submitLabel: string;
  /**
   * Runs the caller's save. What its check finds comes back through `form.errors` at the next
   * render.
   */
  onSubmit: () => void;
  /**
   * Placed below the comment and the images, and above the submit button.
   */
  children?: ReactNode;
}

/** The form for a device that is taken out or put in. */
export function DeviceFields({
  form,
  isLocked,
  isRemoval,
  submitLabel,
  onSubmit,
  children,
}: DeviceFieldsProps) {
  const { t } = useTranslation('screens:MeterReadingProcess');
  // useDeviceForm tells its check whether this same list has entries, so the choice offered here
  // and the rule for a reason rest on one selector.
  const reasons = useSelector(selectReadingNotes);
  const { input, change, errors, registers } = form;
  // Until the device is in the store, or the request for it has ended without it, its registers
  // aren't known. The hooks have to stay above this return, since React needs them in the same
  // order at each render.
  if (!form.isLoaded) return <Spinner size="large" style={styles.screen} />;
  return (
    <View style={styles.screen}>
      <KeyboardAwareScrollView contentContainerStyle={styles.cards}>
        <DetailsCard form={form} isLocked={isLocked} isRemoval={isRemoval} />
        <Card dir="column" title={t('metering')}>
          <View style={styles.registers}>
            {registers.map(register => {
              // Readings, confirmations and errors are all kept under this name. `change` merges
              // only the top level, so an edit has to pass the whole record: with readings { a:
              // '1', b: '2' }, typing 3 into b passes { a: '1', b: '3' }. Passing b alone would
              // drop the reading of a.
              const name = nameOf(register);
              return (
                <RegisterField
                  key={name}
                  register={register}
                  value={input.readings[name] ?? ''}
                  confirmed={input.confirmed[name] ?? ''}
                  error={errors?.readings[name]}
                  disabled={isLocked}
                  onChange={value => change({ readings: { ...input.readings, [name]: value } })}
                  onConfirm={value => change({ confirmed: { ...input.confirmed, [name]: value } })}
                />
              );
            })}
          </View>
        </Card>
        <Card dir="column" title={t('readingNotice')}>
          <View style={styles.fields}>
            {isRemoval && (
              <Checkbox
                label={t('readingNotPossible')}
                value={input.isImpossible}
                onChange={isImpossible => change({ isImpossible })}
                disabled={isLocked}
              />
            )}
            <Picker
              label={t('readingReason')}
              values={reasons}
              value={input.reason}
              onChange={reason => change({ reason: String(reason) })}
              error={errors?.reason ? { message: errors.reason } : undefined}
              disabled={isLocked}
            />
          </View>
        </Card>
        <Card dir="column">
          <View style={styles.fields}>
            <TextArea
              label={t('readingComment')}
              value={input.comment}
              onChange={comment => change({ comment })}
              disabled={isLocked}
            />
            <Upload
              label={t('readingImage')}
              allowMultiple
              value={input.images}
              onChange={images => change({ images })}
              error={errors?.images}
              disabled={isLocked}
            />
          </View>
        </Card>
        {children}
        {!isLocked && <Button label={submitLabel} loading={form.isSaving} onPress={onSubmit} />}
      </KeyboardAwareScrollView>
    </View>
  );
}

/**
 * The two location fields use the same `change` as the readings, but they belong to the asset and
 * not to the replacement. useDeviceForm therefore passes them on as separate details, and only
 * those that differ from the value shown before.
 */
function DetailsCard({
  form,
  isLocked,
  isRemoval,
}: Pick<DeviceFieldsProps, 'form' | 'isLocked' | 'isRemoval'>) {
  const { t } = useTranslation('screens:MeterDetails');
  const { asset, input, change } = form;
  // A device without metering data gets an empty object here, and Facts then shows a dash for each
  // value that is missing.
  const { Metering = {} } = asset;
  return (
    <Card dir="column" title={t('deviceDetails')}>
      <View style={styles.details}>
        <Facts
          facts={[
            [t('commons:serialId'), asset.SerialNumber],
            [t('manufacturer'), asset.ManufacturerDetails?.Name],
            [t('constructionType'), Metering.ConstructionType],
          ]}
        />
        {isRemoval && (
          <>
            <View style={styles.fields}>
              <TextInput
                label={t('location')}
                value={input.location}
                onChange={location => change({ location })}
                disabled={isLocked}
              />
              <TextInput
                label={t('locationAddition')}
                value={input.locationAddition}
                onChange={locationAddition => change({ locationAddition })}
                disabled={isLocked}
              />
            </View>
            <Facts
              facts={[
                [t('floor'), Metering.Level],
                [t('room'), Metering.Room],
                [t('storageAddition'), Metering.LocationAddition],
              ]}
            />
          </>
        )}
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  cards: { gap: 10, padding: 10, paddingBottom: 40 },
  details: { gap: 8, paddingTop: 8 },
  registers: { gap: 28 },
  fields: { gap: 20, paddingTop: 8 },
});
