import type { Validator } from '~/components/checks/checks';
import { MobileStatuses } from '~/schema';
import { selectLines, selectPlanned } from '../models/orderParts';
import { isSameProduct } from '../rules/ids';
import { isComplete, toNumber } from '../rules/ledger';

/**
 * An order can only be finished with at least as many lines of planned parts as it plans. Of a part that is planned with the
 * amount 0 nobody can take any.
 */
export const productCheck: Validator<'Product'> = {
  key: 'Product',
  isMandatory: settings => settings?.IsMandatory === true,
  validation({ status, rootState }) {
    if (status !== MobileStatuses.FINISHED) return undefined;
    const planned = selectPlanned(rootState).filter(({ Amount }) => toNumber(Amount) > 0);
    const lines = selectLines(rootState).filter(
      ({ productId, quantity, staged }) =>
        quantity > 0 &&
        (!staged || isComplete(staged)) &&
        planned.some(({ ProductId }) => isSameProduct(ProductId, productId)),
    );
    return { isValid: lines.length >= planned.length };
  },
};
