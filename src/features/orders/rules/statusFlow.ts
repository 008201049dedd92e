import { createCachedSelector } from '~/core/cachedSelector';
import { getTranslationByDescription } from '~/core/labels';
import type { IconName } from '~/headless/Glyph';
import type { TextKey } from '~/i18n';
import { selectSettings } from '~/models/settings/workOrderSettings';
import type { MobileStatuses } from '~/schema';

/** The statuses to which an order can change. */
interface Transitions {
  /** The status of the main button. */
  submit?: MobileStatuses;
  /** The statuses in the list of actions. The settings can hide them. */
  actions: MobileStatuses[];
  cancel?: MobileStatuses;
}
/** An order whose status has none stays as it is. */
type StatusFlow = { [Status in MobileStatuses]: Transitions | undefined };

/** For orders whose work has begun. */
export const detailsStatusFlow: StatusFlow = {
  IN_PROGRESS: {
    submit: 'FINISHED',
    actions: ['PARTLY_FINISHED', 'FINISHED', 'TRAVEL_BACK', 'POSTPROCESSING'],
    cancel: 'PAUSED',
  },
  PREPARATION: { actions: ['IN_PROGRESS', 'TRAVEL_TO'], cancel: 'PAUSED' },
  TRAVEL_TO: { actions: ['IN_PROGRESS', 'PREPARATION'], cancel: 'PAUSED' },
  PAUSED: { submit: 'PAUSED', actions: [], cancel: 'PAUSED' },
  TRAVEL_BACK: { submit: 'IN_PROGRESS', actions: ['POSTPROCESSING', 'PARTLY_FINISHED', 'FINISHED'] },
  OPEN: { submit: 'PAUSED', actions: ['IN_PROGRESS', 'PREPARATION', 'TRAVEL_TO'], cancel: 'PAUSED' },
  PARTLY_FINISHED: {
    actions: ['IN_PROGRESS', 'TRAVEL_TO', 'PREPARATION', 'POSTPROCESSING', 'FINISHED'],
  },
  POSTPROCESSING: { submit: 'FINISHED', actions: ['TRAVEL_BACK', 'PARTLY_FINISHED', 'FINISHED'] },
  DISPATCHED: undefined,
  PLANNED: undefined,
  FINISHED: undefined,
  REJECTED: undefined,
};

/** For the preview of an order, before its work begins or continues. */
export const previewStatusFlow: StatusFlow = {
  OPEN: { submit: 'IN_PROGRESS', actions: ['IN_PROGRESS', 'PREPARATION', 'TRAVEL_TO'] },
  IN_PROGRESS: { submit: 'IN_PROGRESS', actions: [] },
  PREPARATION: { submit: 'PREPARATION', actions: [] },
  TRAVEL_TO: { submit: 'TRAVEL_TO', actions: [] },
  TRAVEL_BACK: { submit: 'TRAVEL_BACK', actions: [] },
  PAUSED: { submit: 'IN_PROGRESS', actions: ['IN_PROGRESS', 'PREPARATION', 'TRAVEL_TO'] },
  PARTLY_FINISHED: { submit: 'PARTLY_FINISHED', actions: ['IN_PROGRESS', 'TRAVEL_TO', 'PREPARATION'] },
  POSTPROCESSING: { submit: 'POSTPROCESSING', actions: [] },
  DISPATCHED: undefined,
  PLANNED: undefined,
  FINISHED: undefined,
  REJECTED: undefined,
};

/** The icons of the actions, by their new status. */
const statusActionIcons: { [Status in MobileStatuses]?: IconName } = {
  IN_PROGRESS: 'pencil',
  TRAVEL_TO: 'receipt-long',
  TRAVEL_BACK: 'receipt-long',
  PREPARATION: 'progress-clock',
  POSTPROCESSING: 'progress-clock',
  PARTLY_FINISHED: 'checkbox-blank-outline',
  FINISHED: 'checkbox-marked-outline',
};

/** The label of the main button, by the order's present status. */
export const statusSubmitLabels: { [Status in MobileStatuses]?: TextKey } = {
  IN_PROGRESS: 'commons:finish',
  PAUSED: 'commons:continue',
  PARTLY_FINISHED: 'commons:continue',
  OPEN: 'commons:continue',
  TRAVEL_TO: 'commons:startWork',
  TRAVEL_BACK: 'commons:startWork',
  PREPARATION: 'commons:startWork',
  POSTPROCESSING: 'commons:postprocessing',
};

/**
 * The statuses to which the selected order can change, with the actions for the footer. Undefined if it can't change at
 * all. The settings only affect the actions.
 */
export const selectStatusFlow = createCachedSelector(
  (state, status: MobileStatuses, flow: StatusFlow) => [
    status,
    flow[status],
    selectSettings(state, 'StatusFlow'),
    state.statusTypes,
  ],
  (status, transitions, settings, statusTypes) => {
    if (!transitions) return undefined;
    const shown = Array.isArray(settings)
      ? settings.find(({ StatusKey }) => StatusKey === status)?.Fields
      : [];
    const isShown = (target: string) =>
      shown?.some(({ StatusKey, IsVisible }) => StatusKey === target && IsVisible);
    return {
      ...transitions,
      actions: transitions.actions.filter(isShown).map(value => ({
        value,
        label: getTranslationByDescription(statusTypes[value]?.Descriptions) || value,
        icon: statusActionIcons[value],
      })),
    };
  },
);
