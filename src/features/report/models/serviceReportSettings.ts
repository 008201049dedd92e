import { Api } from '~/core/api';
import { getPicture } from '~/core/blobs';
import { getFullBase64 } from '~/core/helpers/files';
import { getImageDimensions, getIsLongImage } from '~/core/helpers/images';
import { createModel, type RootState } from '~/core/store';
import { getWorkOrderSettingsByPath } from '~/models/settings/settingsPath';
import type { BlobEntry } from '~/platform';
import type { RecordOf } from '~/schema';
import type { Logo } from '../rules/look';

type Settings = RecordOf<'ServiceReportSettings'>;

interface State {
  byId: Record<string, Settings>;
  /** The organisations' logos, by the id of their settings. */
  logos: Record<string, BlobEntry>;
}

const initialState: State = { byId: {}, logos: {} };

/** How the reports of each organisation look. */
export const serviceReportSettings = createModel({
  state: initialState,

  reducers: {
    setServiceReportSettings: (state, byId: Record<string, Settings>) => ({ ...state, byId }),
    setLogo: (state, { id, logo }: { id: string; logo: BlobEntry }) => ({
      ...state,
      logos: { ...state.logos, [id]: logo },
    }),
  },

  effects: dispatch => ({
    async getServiceReportSettings(_: undefined, { workOrderSettings }): Promise<void> {
      const isUsed = ['ServiceReport.IsVisible', 'DailyServiceReport.IsVisible'].some(path =>
        getWorkOrderSettingsByPath(workOrderSettings, path),
      );
      const found = isUsed && (await Api.get('ServiceReportSettings'));
      if (!found) return;
      dispatch.serviceReportSettings.setServiceReportSettings(Object.fromEntries(found));
    },

    /** Reads the logos, or downloads them. So the reload of the settings doesn't wait for this. */
    async getLogos(_: undefined, { serviceReportSettings }): Promise<void> {
      const withLogo = Object.values(serviceReportSettings.byId).filter(({ HasLogo }) => HasLogo);
      await Promise.all(
        withLogo.map(async ({ ServiceReportSettingsId: id = '' }) => {
          const logo = await getPicture({
            containername: 'Default',
            filename: 'logo.png',
            path: `SERVICE_REPORT/${id}`,
          });
          if (logo?.base64Data) dispatch.serviceReportSettings.setLogo({ id, logo });
        }),
      );
    },
  }),
});

/** The settings that list the organisation, or those for all others. */
function selectReportSettings(
  { serviceReportSettings: { byId } }: RootState,
  organizationId: string,
): Settings | undefined {
  const own = Object.values(byId).find(({ Organizations }) => Organizations?.includes(organizationId));
  return own ?? byId.DEFAULT;
}

/** The settings for the organisation that was chosen for the open report. */
export const selectServiceReportSettings = (state: RootState) =>
  selectReportSettings(state, state.signature.organizationId);

/** The logo for the header of a report. Undefined if there is none, or if it can't be read. */
export async function findLogo(
  { serviceReportSettings: { logos } }: RootState,
  settings: Settings | undefined,
): Promise<Logo | undefined> {
  const logo = settings?.HasLogo ? logos[settings.ServiceReportSettingsId ?? ''] : undefined;
  const size = await getImageDimensions(logo);
  return logo?.base64Data && size
    ? { address: getFullBase64(logo.base64Data, logo.mimeType ?? ''), isLong: getIsLongImage(size) }
    : undefined;
}
