import { getTranslationByDescription } from '~/core/labels';
import type { RootState } from '~/core/store';
import { type AttributeDefinition, selectByAttributeGroupId } from '~/models/assets/assetAttributes';
import { selectAttributeGroups } from '~/models/assets/assetModel';
import { selectClassificationById } from '~/models/assets/pendingChanges';

export const AttributeValueType = { NUMBER: 'NUMBER', STRING: 'STRING', TIME: 'TIME', DATE: 'DATE' } as const;

/** What the user may type into a field for numbers: a sign, a decimal comma or point, an exponent. */
export const typedNumber = /^[+-]?(?=.)(?:0|[1-9]\d*)?(?:,\d*)?(?:\.\d*)?(?:\d[eE][+-]?\d+)?$/;
const plainNumber = /^[+-]?(?=.)(?:0|[1-9]\d*)?(?:\.\d*)?(?:\d[eE][+-]?\d+)?$/;

/** Shortens numbers, such as 1.50 to 1.5, so that equal ones have equal texts. Other texts stay as they are. */
export const normalizeNumberText = (text: string) =>
  plainNumber.test(text) && /\d/.test(text) ? String(Number(text)) : text;

/** The texts that are stored for an input's value. */
export const toAttributeValueList = (value: unknown): string[] =>
  [value ?? []].flat().map(String).filter(Boolean);

/** The values from which the user can choose. */
export const buildAttributeOptions = ({ PossibleValues = [], Type, Unit = '' }: AttributeDefinition) =>
  PossibleValues.map(({ Value = '', Descriptions }, index) => {
    const isNumber = Type === AttributeValueType.NUMBER;
    const amount = Value && Number.isFinite(Number(Value)) ? Number(Value).toFixed(2) : Value;
    const title = isNumber ? `${amount} ${Unit}`.trim() : getTranslationByDescription(Descriptions) || Value;
    return { title, value: isNumber ? normalizeNumberText(Value) : Value, key: `${title}-${index}` };
  });

/** The groups of an asset's attributes, each with its values: the technician's, or else the asset's own. */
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
        const isNumber = attribute.Type === AttributeValueType.NUMBER;
        const values = toAttributeValueList(changed ? changed.Value : own);
        return { attribute, values: isNumber ? values.map(normalizeNumberText) : values };
      });
      return { id, title: Description, attributes };
    });
