/*
 * Maps the status of a time and the type of its activity to their looks. `TimeItem` reads both
 * tables, and the calendar takes the colours of its dots from `statuses`.
 */
import type { ThemeColor } from '~/components/theme';
import type { IconName } from '~/headless/Glyph';
import type { TextKey } from '~/i18n';
import { ActivityTypes, TimeConfirmationStatus } from '~/schema';

interface StatusLook {
  /**
   * A text key, translated only when the tag is rendered.
   */
  label: TextKey;
  color: ThemeColor;
  background: ThemeColor;
}

/** How far the approval of a time has come. */
export const statuses: { [Status in TimeConfirmationStatus]: StatusLook } = {
  [TimeConfirmationStatus.CREATED]: { label: 'status:created', color: 'grey500', background: 'grey100' },
  [TimeConfirmationStatus.APPROVED]: { label: 'status:approved', color: 'main', background: 'light' },
  [TimeConfirmationStatus.REJECTED]: { label: 'status:rejected', color: 'red500', background: 'red50' },
  [TimeConfirmationStatus.RELEASED]: { label: 'status:released', color: 'amber500', background: 'amber50' },
  [TimeConfirmationStatus.CANCELED]: { label: 'status:canceled', color: 'red500', background: 'red50' },
};

/**
 * Types may be left out here. `TimeItem` falls back to the clock for them.
 */
export const ActivityIcons: { [Type in ActivityTypes]?: IconName } = {
  [ActivityTypes.WORK]: 'clock',
  [ActivityTypes.TRAVEL_TO]: 'car-side',
  [ActivityTypes.DRIVEN_TO]: 'gas-station',
  [ActivityTypes.PAUSED]: 'cup',
  [ActivityTypes.OVER_NIGHT]: 'moon-waning-crescent',
  [ActivityTypes.PREPARATION]: 'progress-clock',
  [ActivityTypes.TRAVEL_BACK]: 'car-side',
  [ActivityTypes.DRIVEN_BACK]: 'gas-station',
};
