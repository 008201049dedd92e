/*
 * Joins the definitions of the extension fields with the settings of an order. The result keeps
 * the order of the definitions and leaves out fields that the settings don't list as visible.
 */
import { createCachedSelector } from '~/core/cachedSelector';
import { canBeFilled, selectExtensionFieldList } from '~/models/assets/extensionField';
import { selectSettings } from '~/models/settings/workOrderSettings';

/** The customer's own fields for times that the order's settings show. */
export const selectVisibleFields = createCachedSelector(
  (state, orderId?: string) => [
    selectExtensionFieldList(state, 'TimeConfirmation'),
    selectSettings(state, 'TimeConfirmation.ExtensionFields', orderId),
  ],
  (definitions, settings) =>
    definitions.flatMap(definition => {
      const listed = Array.isArray(settings) ? settings : [];
      const shown = listed.find(({ Key }) => Key === definition.ExtensionFieldId);
      // A field that can't be filled is never mandatory, because `getSchema` would then demand a
      // value that nobody can enter.
      const isMandatory = shown?.IsMandatory === true && canBeFilled(definition);
      return shown?.IsVisible ? { definition, isMandatory } : [];
    }),
);
