/** The system that wrote a record last. */
export const EDataSource = {
  MOBILE: 'MOB',
  CLOUD: 'CLO',
  BACKEND: 'BAC',
} as const;
export type EDataSource = (typeof EDataSource)[keyof typeof EDataSource];

export const EAssetType = {
  ASSET: 'ASSET',
  LOCATION: 'LOCATION',
} as const;
export type EAssetType = (typeof EAssetType)[keyof typeof EAssetType];

export const AddressType = {
  BILL_TO: 'BILL_TO',
  SHIP_TO: 'SHIP_TO',
  SOLD_TO: 'SOLD_TO',
  DEFAULT: 'DEFAULT',
} as const;
export type AddressType = (typeof AddressType)[keyof typeof AddressType];

/** How two records are related. */
export const LinkTypes = {
  /** From an order to its follow-up order or ticket. */
  FOLLOW_UP: 'FOLLOW_UP',
  /** Between an order and the ticket from which it was created, in either direction. */
  ORIGIN_OF: 'ORIGIN_OF',
  /** From an order to a web link. */
  LINK: 'LINK',
  RELATED: 'RELATED',
  DUPLICATE: 'DUPLICATE',
} as const;
export type LinkTypes = (typeof LinkTypes)[keyof typeof LinkTypes];

export const ECommentType = {
  INTERNAL: 'INTERNAL',
  EXTERNAL: 'EXTERNAL',
  UNKNOWN: 'UNKNOWN',
} as const;
export type ECommentType = (typeof ECommentType)[keyof typeof ECommentType];

export const EReport = {
  SERVICE_REPORT: 'SERVICE_REPORT',
  DAILY: 'DAILY',
} as const;
export type EReport = (typeof EReport)[keyof typeof EReport];

export const ImageType = {
  /** The start of a drawn signature's data URL, before the comma. */
  imagePngBase64: 'data:image/png;base64',
  /** The document type of pictures. Forms also use it as the answer to a question for a picture. */
  default: 'IMAGE',
} as const;
export type ImageType = (typeof ImageType)[keyof typeof ImageType];

export const ExtensionFieldIdEnum = {
  ExtensionFieldOne: 'ExtensionFieldOne',
  ExtensionFieldTwo: 'ExtensionFieldTwo',
  ExtensionFieldThree: 'ExtensionFieldThree',
  ExtensionFieldFour: 'ExtensionFieldFour',
  ExtensionFieldFive: 'ExtensionFieldFive',
  ExtensionFieldSix: 'ExtensionFieldSix',
  ExtensionFieldSeven: 'ExtensionFieldSeven',
  ExtensionFieldEight: 'ExtensionFieldEight',
  ExtensionFieldNine: 'ExtensionFieldNine',
  ExtensionFieldTen: 'ExtensionFieldTen',
} as const;
export type ExtensionFieldIdEnum = (typeof ExtensionFieldIdEnum)[keyof typeof ExtensionFieldIdEnum];

export const ExtensionFieldType = {
  TEXT: 'TEXT',
  NUMBER: 'NUMBER',
  SINGLE_SELECTION: 'SINGLE_SELECTION',
  MULTI_SELECTION: 'MULTI_SELECTION',
} as const;
export type ExtensionFieldType = (typeof ExtensionFieldType)[keyof typeof ExtensionFieldType];

/** The app bundles that the host can run. */
export const BundleName = {
  /** This app. */
  Lumenfold: 'lmf-mobile',
  Veskel: 'veskel',
  Orindo: 'orindo',
} as const;
export type BundleName = (typeof BundleName)[keyof typeof BundleName];

/** How a user signs in. */
export const AuthTypes = {
  OAUTH: 'OAUTH',
  OIDC: 'OIDC',
  SAML2: 'SAML2',
  PASSWORD: 'PASSWORD',
} as const;
export type AuthTypes = (typeof AuthTypes)[keyof typeof AuthTypes];

/** The blob containers for the documents of records. */
export const EBlobContainer = {
  ASSET: 'AssetAttachment',
  TICKET: 'TicketAttachment',
  WORK_ORDER: 'WorkOrderAttachment',
} as const;
export type EBlobContainer = (typeof EBlobContainer)[keyof typeof EBlobContainer];

export const IdentityProviderType = {
  GROUP_SYNC: 'GROUP_SYNC',
  MOBILE_SSO: 'MOBILE_SSO',
} as const;
export type IdentityProviderType = (typeof IdentityProviderType)[keyof typeof IdentityProviderType];
