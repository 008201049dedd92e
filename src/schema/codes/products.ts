/** The kinds of products that a technician can enter. */
export const EProductType = {
  PLANNED: 'PLANNED',
  UNPLANNED: 'UNPLANNED',
  BATCH: 'BATCH',
  /** Described by a product form instead of a product record. */
  NON_STOCK: 'NON_STOCK',
  RETURNED: 'RETURNED',
  EXTERNAL_CATALOG: 'EXTERNAL_CATALOG',
  /** A single unit with a serial number that replaces another one in an asset. */
  COMPONENT: 'COMPONENT',
} as const;
export type EProductType = (typeof EProductType)[keyof typeof EProductType];

/** What happens to the entered product when it is saved. */
export const EStagedProductMode = {
  /** Consume it. */
  ADD: 'ADD',
  /** Take back what was consumed. */
  REMOVE: 'REMOVE',
  /** Return it to stock. */
  RETURN: 'RETURN',
  /** Take back what was returned. */
  REMOVE_RETURN: 'REMOVE_RETURN',
} as const;
export type EStagedProductMode = (typeof EStagedProductMode)[keyof typeof EStagedProductMode];

export const EditProductFormMode = {
  PLANNED: 'PLANNED',
  UNPLANNED: 'UNPLANNED',
  COMPONENT: 'COMPONENT',
} as const;
export type EditProductFormMode = (typeof EditProductFormMode)[keyof typeof EditProductFormMode];

/** The fields of an item in an external catalogue's cart. */
export const ExternalCatalogFields = {
  ProductId: 'NEW_ITEM-MATNR',
  Title: 'NEW_ITEM-DESCRIPTION',
  Quantity: 'NEW_ITEM-QUANTITY',
  Unit: 'NEW_ITEM-UNIT',
  Price: 'NEW_ITEM-PRICE',
  Currency: 'NEW_ITEM-CURRENCY',
} as const;
export type ExternalCatalogFields = (typeof ExternalCatalogFields)[keyof typeof ExternalCatalogFields];
