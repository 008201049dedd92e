/*
 * Creates the store model for asset categories and finds one by its id.
 */
import type { RootState } from '~/core/store';
import { createPoolModel } from '../poolModel';

export const assetCategory = createPoolModel('AssetCategory', 'AssetCategory');

export const selectAssetCategory = ({ assetCategory }: RootState, id = '') => assetCategory[id];
