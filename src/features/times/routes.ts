import { registerBookingOffer, selectIsTimeAutomatic } from '~/models/orders/inWork/time';
import { isOn } from '~/models/settings/workOrderSettings';
import { ERoute } from '~/schema';
import { additions, detailsCards, gates } from '../orders/rules/places';
import { OwnTimeScreen } from './Capture/OwnTimeScreen';
import { offerEndedTime } from './Capture/offerEndedTime';
import { TimeCaptureModal } from './Capture/TimeCaptureModal';
import { TimeCaptureScreen } from './Capture/TimeCaptureScreen';
import { TimeConfirmation } from './Card/TimeConfirmation';
import { TimeConfirmationListScreen } from './List/TimeConfirmationListScreen';
import { TimesScreen } from './MyTimes/TimesScreen';

declare module '~/routing/RouteParams' {
  interface RouteParams {
    /** `isFinal` is set before an order is finished. The list then has a button to continue. */
    TIME_CONFIRMATION_LIST: { isFinal?: boolean };
    /** Without an id the form creates new bookings. The second tab is for tools. */
    TIME_CONFIRMATION_FORM: { timeId?: string; tabIndex?: number; hasTools?: boolean };
    /** The same for the user's own times. The date is the default for a new one. */
    TIME_CONFIRMATION_EDIT_FORM: { timeId?: string; date?: number };
  }
}

/** The screens of this feature, by their routes. */
export const timeScreens = {
  TIMES: TimesScreen,
  TIME_CONFIRMATION_LIST: TimeConfirmationListScreen,
  TIME_CONFIRMATION_FORM: TimeCaptureScreen,
  TIME_CAPTURE_MODAL: TimeCaptureModal,
  TIME_CONFIRMATION_EDIT_FORM: OwnTimeScreen,
};

detailsCards.register({
  TimeConfirmation: { isShown: state => isOn(state, 'TimeConfirmation.IsVisible'), Card: TimeConfirmation },
});

additions.register({
  AddTimeConfirmation: {
    icon: 'clock',
    label: 'cards:times.add',
    isOffered: state => isOn(state, 'TimeConfirmation.IsVisible'),
    open: ({ jumpOnStack, navigate, whenFree }) =>
      whenFree(() => {
        jumpOnStack(ERoute.TIME_CONFIRMATION_LIST);
        navigate(ERoute.TIME_CONFIRMATION_FORM);
      }),
  },
});

gates.register({
  times: state =>
    selectIsTimeAutomatic(state)
      ? { name: ERoute.TIME_CONFIRMATION_LIST, params: { isFinal: true } }
      : undefined,
});

registerBookingOffer(offerEndedTime);
