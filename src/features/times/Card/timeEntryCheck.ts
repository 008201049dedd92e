import type { Validator } from '~/components/checks/checks';
import { selectIsCurrentWorkingTime } from '~/models/orders/inWork/time';
import { canBook } from '../Capture/useActivities';

/**
 * Some statuses need a time on the assignment, if the settings offer any activity. Time that is still running counts: it is
 * booked on the way to the new status.
 */
export const timeEntryCheck: Validator<'TimeConfirmation'> = {
  key: 'TimeConfirmation',
  isMandatory: settings => settings?.IsMandatory === true,
  validation({ status, settings, rootState }) {
    if (!settings?.MandatoryForStatuses?.includes(status)) return { isValid: true };
    const { timeConfirmations, workOrderSchedulingAssignment } = rootState;
    const booked = timeConfirmations.data[workOrderSchedulingAssignment.selectedId] ?? {};
    const isBooked = Object.keys(booked).length > 0 || selectIsCurrentWorkingTime(rootState);
    return { isValid: isBooked || !canBook(rootState) };
  },
};
