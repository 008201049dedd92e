/** The lists that can be filtered. Each has its own search, sorting and filters. */
export const FILTER_TYPES = {
  orders: 'orders',
  pool: 'pool',
  assets: 'assets',
  backlog: 'backlog',
  tickets_list: 'tickets_list',
  tickets: 'tickets',
  order_smartforms: 'order_smartforms',
  order_permits: 'order_permits',
  order_complete: 'order_complete',
  inventory: 'inventory',
  tools: 'tools',
} as const;
export type FILTER_TYPES = (typeof FILTER_TYPES)[keyof typeof FILTER_TYPES];

/** How the choices of a filter are shown. */
export const SectionType = {
  radioGroup: 'radioGroup',
  dropbox: 'dropbox',
  checkbox: 'checkbox',
} as const;
export type SectionType = (typeof SectionType)[keyof typeof SectionType];

export const InventorySections = {
  IsDisabledStock: 'IsDisabledStock',
  organizations: 'organizations',
  storageLocations: 'storageLocations',
} as const;
export type InventorySections = (typeof InventorySections)[keyof typeof InventorySections];
