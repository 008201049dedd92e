/*
 * Shows the cards that lead from an order to its device notes and to the two halves of a device
 * replacement. The removal and installation cards read what is stored for the selected assignment
 * and what validation reports as missing, and both are drawn by one shared card. Pressing a card
 * jumps to its screen and hands on whether the order is locked. Installation also waits for a
 * removal if the order's steps include one.
 */
import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { Card } from '~/components';
import { RequiredCard } from '~/components/checks/CheckedCard';
import { getIsRequired, useValidation } from '~/components/checks/ValidationProvider';
import { type RootState, store } from '~/core/store';
import { type TextKey, useTranslation } from '~/i18n';
import { useCurrentRoute } from '~/routing/useCurrentRoute';
import { useNavigation } from '~/routing/useNavigation';
import { EMobileWorkOrderUtilitiesManagementProcessTypes, ERoute } from '~/schema';
import { selectReplacedDevice } from './models/deviceReplacement';
import { selectDeviceNotes, selectDevices } from './Notes/notes';
import { deviceCheck, selectSteps } from './rules/steps';

const { INSTALLATION, REMOVAL } = EMobileWorkOrderUtilitiesManagementProcessTypes;

export function DeviceNotesCard({ isLocked }: { isLocked: boolean }) {
  const { t } = useTranslation('cards');
  const { jumpOnStack } = useNavigation();
  const isOpen = useCurrentRoute(ERoute.DEVICE_NOTES);
  const notes = useSelector(selectDeviceNotes);
  // The effect below depends on the identity of this list, so a selector that built a new array on
  // each call would start a load after each render.
  const devices = useSelector(selectDevices);
  // The order has only brought them if the settings show its assets.
  useEffect(() => {
    store.dispatch.assets.getAssets(devices);
  }, [devices]);
  return (
    <Card
      type="navigation"
      icon="comment-text"
      title={t('deviceNotes.title')}
      subtitle={String(notes.length)}
      focused={isOpen}
      onPress={() => jumpOnStack(ERoute.DEVICE_NOTES, { isLocked })}
    />
  );
}

/**
 * A lock only disables the card while nothing is stored. With a stored removal, isLocked &&
 * !isDone is false, so the card still opens.
 */
export function DeviceRemovalCard({ isLocked }: { isLocked: boolean }) {
  const { jumpOnStack } = useNavigation();
  const isOpen = useCurrentRoute(ERoute.DEVICE_REMOVAL);
  // A stored half without an AssetId doesn't count, as selectReplacedDevice answers undefined for
  // it.
  const isDone = useSelector((state: RootState) => !!selectReplacedDevice(state, 'Removal'));
  const isMissing = useIsMissing(REMOVAL);
  return (
    <DeviceCard
      title="cards:deviceReplacement.removal"
      isDone={isDone}
      isOpen={isOpen}
      error={isMissing ? 'cards:validation.error.deviceRemoval' : undefined}
      disabled={isLocked && !isDone}
      onPress={() => jumpOnStack(ERoute.DEVICE_REMOVAL, { isLocked })}
    />
  );
}

export function DeviceInstallationCard({ isLocked }: { isLocked: boolean }) {
  const { jumpOnStack } = useNavigation();
  const isOpen = useCurrentRoute(ERoute.DEVICE_INSTALLATION);
  // Without a stored device the way leads through the list, so the card is focused on either
  // screen.
  const isListOpen = useCurrentRoute(ERoute.DEVICE_LIST);
  const installed = useSelector((state: RootState) => selectReplacedDevice(state, 'Installation'));
  // Only true if removal is one of the steps and hasn't been stored. An order that only has the
  // installation step is therefore never held back.
  const needsRemoval = useSelector(
    (state: RootState) => selectSteps(state).includes(REMOVAL) && !selectReplacedDevice(state, 'Removal'),
  );
  const isMissing = useIsMissing(INSTALLATION);
  // Remembers that a press was turned down. The error also asks for needsRemoval, so it goes away
  // once the removal is stored, without another press.
  const [wasRefused, setRefused] = useState(false);

  // Sets or clears the refusal on each press, then opens the form of the stored device, or the
  // list to choose one from.
  function open() {
    setRefused(needsRemoval);
    if (needsRemoval) return;
    if (installed) jumpOnStack(ERoute.DEVICE_INSTALLATION, { assetId: installed.AssetId ?? '', isLocked });
    else jumpOnStack(ERoute.DEVICE_LIST);
  }
  // Shown only if no refusal applies: the hint to remove the old device first takes precedence
  // over this one.
  const missing = isMissing ? 'cards:validation.error.deviceInstallation' : undefined;
  return (
    <DeviceCard
      title="cards:deviceReplacement.installation"
      isDone={!!installed}
      isOpen={isOpen || isListOpen}
      error={wasRefused && needsRemoval ? 'cards:validation.error.deviceReplacement' : missing}
      disabled={isLocked && !installed}
      onPress={open}
    />
  );
}

/**
 * Tells whether validation misses this step. Both conditions must hold: the check is required, and
 * its missing fields name the step. Without a list of missing fields, nothing counts as missing.
 */
function useIsMissing(step: string): boolean {
  const result = useValidation(deviceCheck);
  return getIsRequired(result) && ((result?.missingFields ?? []) as string[]).includes(step);
}

interface DeviceCardProps {
  title: TextKey;
  isDone: boolean;
  isOpen: boolean;
  error?: TextKey;
  disabled: boolean;
  onPress: () => void;
}

/**
 * An error wins over a finished step: the icon turns red even if isDone is true, while the
 * subtitle still says "1 / 1". What the card doesn't use itself, disabled and onPress, is passed
 * through.
 */
function DeviceCard({ title, isDone, isOpen, error, ...card }: DeviceCardProps) {
  const { t } = useTranslation();
  return (
    <RequiredCard
      isMissing={!!error}
      error={error ? t(error) : ''}
      icon="speedometer"
      iconColor={error ? 'red500' : isDone ? 'main' : undefined}
      title={t(title)}
      subtitle={`${isDone ? 1 : 0} / 1`}
      focused={isOpen}
      {...card}
    />
  );
}
