import { assetForms, assetPicker, menuAndSync, type Routes, ticketParts } from './route';

/** The asset browser, which shows all assets, also without an order. */
export const assetBrowserRoutes: Routes = {
  ASSET_BROWSER: { params: { isAssetBrowser: true } },
  ASSETS: { title: 'AssetBrowser.navHeader', params: { isAssetBrowser: true } },
  ORDER: { onTablet: { header: menuAndSync } },
  ASSET_DETAILS: {
    ...assetForms.details,
    title: 'AssetBrowser.navHeader',
    params: { move: 'ASSET_LIST', isAssetBrowser: true },
  },
  ASSET_DESCRIPTION: {
    ...assetForms.description,
    title: 'AssetBrowser.navHeader',
    params: { isAssetBrowser: true },
  },
  EDIT_ASSET_MANUFACTURER: {
    ...assetForms.manufacturer,
    title: 'AssetBrowser.navHeader',
    params: { move: 'ASSET_LIST', isAssetBrowser: true },
  },
  DOCUMENTS: { title: 'AssetBrowser.navHeader', params: { isAssetBrowser: true } },
  WORK_ORDER_HISTORY: { params: { move: 'ASSETS', isAssetBrowser: true } },
  TICKET_HISTORY: { params: { move: 'ASSETS', isAssetBrowser: true } },
  DOCUMENT_VIEWER: { params: { move: 'DOCUMENTS' } },
  HISTORY: { title: 'AssetBrowser.navHeader', params: { isAssetBrowser: true } },
  ASSET_HIERARCHY: { title: 'AssetBrowser.navHeader', params: { isAssetBrowser: true } },
  MEASUREMENT_POINTS: { title: 'AssetBrowser.navHeader', params: { isAssetBrowser: true } },
  CLASSIFICATION_FORM: { title: 'AssetBrowser.navHeader', params: { isAssetBrowser: true } },
  TICKET: {},
  IMAGE_LIST: { params: { move: 'ORDER', isLocked: true } },
  ...ticketParts,
  ASSET_PICKER_VIEW: { ...assetPicker, params: { move: 'TICKET' } },
  IMAGE_EDITOR: { params: { move: 'TICKET' } },
};
