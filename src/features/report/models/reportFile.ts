import type { RootState } from '~/core/store';
import { makePdf, NoPdfWorker } from '~/device/pdf/makePdf';
import { selectOrganization } from '~/models/people/organization';
import { duringSession } from '~/platform';
import type { EReport } from '~/schema';
import { toPdfDefinition } from '../rules/document';
import type { Logo } from '../rules/look';
import { getServiceReport } from '../rules/sections';
import { getReportData } from './reportData';
import { getReportLanguage, type Names, readNames } from './reportLanguage';
import { findLogo, selectServiceReportSettings } from './serviceReportSettings';

/** Creates the PDF file of the open report, and answers it as base64 text. */
export async function makeReport(state: RootState, reportType: EReport): Promise<string> {
  const [logo, names] = await Promise.all([
    findLogo(state, selectServiceReportSettings(state)),
    readNames(state),
  ]);
  const make = (logo?: Logo) => duringSession(makePdf(describeReport(state, reportType, logo, names)));
  if (!logo) return make();
  return make(logo).catch(failure => {
    if (failure instanceof NoPdfWorker) throw failure;
    // The library doesn't know every kind of picture. A report without a logo is better than none.
    return make();
  });
}

/** The pages of the open report, for the PDF library. */
export function describeReport(state: RootState, reportType: EReport, logo?: Logo, names?: Names) {
  const { customerSignature: customer, technicianSignature: technician, ...chosen } = state.signature;
  const data = getReportData(state, reportType, names);
  const settings = selectServiceReportSettings(state);
  return toPdfDefinition({
    content: getServiceReport(data, { customer, technician }, settings),
    data,
    language: getReportLanguage(state),
    settings,
    organization: selectOrganization(state, chosen.organizationId),
    logo,
  });
}
