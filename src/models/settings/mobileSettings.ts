/*
 * Holds the one settings record that belongs to the user's main organisation and answers questions
 * about it. The effect reads all records, keeps the first that lists the organisation and then has
 * the default order filters fetched. If none fits, it raises an error instead. The selectors read
 * only what the effect has stored, so until then they work on an empty record.
 */
import { Api } from '~/core/api';
import { createCachedSelector } from '~/core/cachedSelector';
import { createModel, type RootState } from '~/core/store';
import type { RecordOf } from '~/schema';
import { canBeFilled, selectExtensionFieldList } from '../assets/extensionField';
import { getSettingsByPath, type SettingAt } from './settingsPath';

type Settings = RecordOf<'MobileSettings'>;

const initialState: Settings = {};

/** The app's settings for the user's main organisation. */
export const mobileSettings = createModel({
  state: initialState,

  reducers: {
    // Replaces the whole record, so nothing of another organisation's settings stays behind.
    setMobileSettings: (_, settings: Settings) => settings,
  },

  effects: dispatch => ({
    async getMobileSettings(_: undefined, { app }): Promise<void> {
      const found = await Api.get('MobileSettings');
      // Without an answer the present settings stay, and no error is raised. An answer without a
      // fitting record does raise one.
      if (!found) return;

      const { MainOrganizationId = '' } = app.user;
      const own = [...found.values()].find(settings => settings.Organizations?.includes(MainOrganizationId));
      if (own?.MobileSettingsId) {
        dispatch.mobileSettings.setMobileSettings(own);
        dispatch.filters.getDefaultOrderFilters();
      } else {
        dispatch.appError.setError({ key: 'MissingMobileSettings' });
      }
    },
  }),
});

/** The value at a path of the mobile settings, such as "ExternalCatalog.IsVisible". Without a path all of them. */
export const selectMobileSettings = <Path extends string = ''>(
  state: RootState,
  path = '' as Path,
): SettingAt<Settings, Path> => getSettingsByPath(state.mobileSettings, path);

/** The extension fields that the settings enable for spare parts. Null if the settings don't control them. */
export const selectMobileSettingsProductConfirmationEF = createCachedSelector(
  state => [
    state.mobileSettings.ExtensionFieldsManagment,
    selectExtensionFieldList(state, 'ProductConfirmation'),
  ],
  (managed, definitions) => {
    if (!managed?.IsProductConfirmationExtensionsManaged) return null;
    // Entries for other kinds of objects are left out first, so a list that has only those gives
    // null as well.
    const entries = managed.EnabledExtensionFieldsList?.filter(
      ({ TargetBusObject }) => TargetBusObject === 'ProductConfirmation',
    );
    if (!entries?.length || !definitions.length) return null;
    // The result follows the order of the definitions, not of the settings. If entries exist but
    // none is enabled, it is an empty list and not null.
    return definitions.flatMap(definition => {
      const entry = entries.find(
        ({ ExtensionFieldName, IsEnabled }) => IsEnabled && ExtensionFieldName === definition.Property,
      );
      // A field that cannot be filled is never required, even if its entry says so, since the user
      // could not satisfy it.
      return entry ? { ...definition, isRequired: entry.IsRequired === true && canBeFilled(definition) } : [];
    });
  },
);
