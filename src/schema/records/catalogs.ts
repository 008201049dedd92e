import type { Kinds } from '../fields';
import { changeControl, controlData, labels, stampColumns } from './blocks';

/** The catalogue and those of its code groups from which a part of a ticket is picked. */
const catalogSection = { CatalogId: 'text', CodeGroups: ['text'] } as const;

export const catalogs = {
  /** Codes for damages, causes, parts and the like, in groups. */
  Catalog: {
    key: 'CatalogId',
    fields: {
      CatalogId: 'text',
      ChangeControl: changeControl,
      CodeGroups: [
        { CodeGroupId: 'text', Codes: [{ CodeId: 'text', Descriptions: labels }], Descriptions: labels },
      ],
      ControlData: controlData,
    },
    columns: ['CatalogId', ...stampColumns],
  },
  /** What each part of a ticket can be picked from. */
  CatalogProfile: {
    key: 'CatalogProfileId',
    fields: {
      Actions: catalogSection,
      CatalogProfileId: 'text',
      Causes: catalogSection,
      ChangeControl: changeControl,
      ControlData: controlData,
      DamageLocation: catalogSection,
      Damages: catalogSection,
      Parts: catalogSection,
      Tasks: catalogSection,
      TicketTypeId: 'text',
    },
    columns: ['TicketTypeId', ...stampColumns],
  },
  /** What one of the ten extension fields means for a kind of record; its id is made of both names. */
  ExtensionField: {
    key: 'ExtensionFieldId',
    fields: {
      ChangeControl: changeControl,
      ExtensionFieldId: 'text',
      HasValues: 'flag',
      IsActive: 'flag',
      ObjectType: 'text',
      Property: 'text',
      Title: labels,
      Type: 'text',
      Values: [{ Value: labels }],
    },
    columns: ['HasValues', 'IsActive', 'ObjectType', 'Property', ...stampColumns, 'Type'],
  },
  /** A text to put into a comment. */
  TemplateTexts: {
    key: 'TemplateTextId',
    fields: {
      ChangeControl: changeControl,
      Organizations: ['text'],
      TemplateTextId: 'text',
      TemplateTexts: [{ Language: 'text', Text: 'text', Title: 'text' }],
    },
    columns: ['TemplateTextId', { OrganizationId: 'Organizations' }, ...stampColumns],
  },
} as const satisfies Kinds;
