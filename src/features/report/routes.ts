/*
 * Registers what opens the signature screen: its route parameters, its component and a gate that
 * turns a status into a report to sign.
 */
import { isOn } from '~/models/settings/workOrderSettings';
import { EReport, ERoute, MobileStatuses } from '~/schema';
import { gates } from '../orders/rules/places';
import { SignatureScreen } from './Wizard/SignatureScreen';

declare module '~/routing/RouteParams' {
  interface RouteParams {
    SIGNATURE: { reportType: EReport };
  }
}

/** The screens of this feature, by their routes. */
export const reportScreens = { SIGNATURE: SignatureScreen };

gates.register({
  report(state, status) {
    // PARTLY_FINISHED asks for the daily report and its own visibility setting, any other status
    // for the service report.
    const isDaily = status === MobileStatuses.PARTLY_FINISHED;
    const isWanted = isOn(state, isDaily ? 'DailyServiceReport.IsVisible' : 'ServiceReport.IsVisible');
    const reportType = isDaily ? EReport.DAILY : EReport.SERVICE_REPORT;
    return isWanted ? { name: ERoute.SIGNATURE, params: { reportType } } : undefined;
  },
});
