import type { Kinds } from '../fields';
import { changeControl, controlData, labels, stampColumns } from './blocks';

/** The catalogue and the code groups for one part of a ticket. */
const catalogSection = { CatalogId: 'text', CodeGroups: ['text'] } as const;

export const catalogs = {
  /** Groups of codes for damages, causes, parts and so on. */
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
  /** The catalogues for the parts of a ticket. */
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
  /** The definition of an extension field for a kind of record. Its id consists of both names. */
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
  /** A text that the user can insert into a comment. */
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
