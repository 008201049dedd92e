import { shortNumber } from '~/core/helpers/numbers';
import { getTranslationByDescription } from '~/core/labels';
import type { RootState } from '~/core/store';
import { writeNumber } from '~/i18n';
import { type AttributeDefinition, selectByAttributeGroupId } from '~/models/assets/assetAttributes';
import { selectAttributeGroups } from '~/models/assets/assetModel';
import { selectClassificationById } from '~/models/assets/pendingChanges';

export const AttributeValueType = { NUMBER: 'NUMBER', STRING: 'STRING', TIME: 'TIME', DATE: 'DATE' } as const;

/** The texts that are stored for an input's value. */
export function toAttributeValueList(value: unknown, { Type }: AttributeDefinition): string[] {
  const texts = [value ?? []].flat().map(String).filter(Boolean);
  return Type === AttributeValueType.NUMBER ? texts.map(shortNumber) : texts;
}

/** The values from which the user can choose. */
export const buildAttributeOptions = ({ PossibleValues = [], Type, Unit = '' }: AttributeDefinition) =>
  PossibleValues.map(({ Value = '', Descriptions }, index) => {
    const isNumber = Type === AttributeValueType.NUMBER;
    const amount = Value && Number.isFinite(Number(Value)) ? Number(Value).toFixed(2) : Value;
    const title = isNumber
      ? `${writeNumber(amount)} ${Unit}`.trim()
      : getTranslationByDescription(Descriptions) || Value;
    return { title, value: isNumber ? shortNumber(Value) : Value, key: `${title}-${index}` };
  });

/**
 * The groups of an asset's attributes, each with the values that its input shows: the technician's, or else the asset's
 * own. The input for a single value shows the first, even if more are stored.
 */
export const selectClassification = (state: RootState, assetId: string) =>
  selectAttributeGroups(state, assetId)
    .toSorted((one, other) =>
      (one.AssetAttributeGroupId ?? '').localeCompare(other.AssetAttributeGroupId ?? ''),
    )
    .map(({ AssetAttributeGroupId: id = '', AssetAttributes = [] }) => {
      const { Description, Attributes } = selectByAttributeGroupId(state, id);
      const { UpdatedFields = [] } = selectClassificationById(state, id, assetId);
      const attributes = Attributes.map(attribute => {
        const isMeant = (key?: string) => key === attribute.AssetAttributeId;
        const changed = UpdatedFields.find(({ Key }) => isMeant(Key));
        const own = AssetAttributes.find(({ AssetAttributeId }) => isMeant(AssetAttributeId))?.Values;
        const values = toAttributeValueList(changed ? changed.Value : own, attribute);
        return { attribute, values: attribute.IsMultiValue ? values : values.slice(0, 1) };
      });
      return { id, title: Description, attributes };
    });
