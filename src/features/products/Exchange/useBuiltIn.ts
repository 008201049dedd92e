import { useSelector } from 'react-redux';
import { Api } from '~/core/api';
import type { RootState } from '~/core/store';
import { useAsyncEffect } from '~/hooks/useAsyncEffect';
import { isSameProduct } from '../rules/ids';
import { findBuiltIn } from '../rules/units';

/** The serial numbers of a product's units that were built in on other orders. The stock still lists them. */
export function useBuiltIn(productId?: string): string[] {
  const orderId = useSelector(({ orders }: RootState) => orders.selectedId);
  const { data = [] } = useAsyncEffect(() => readBuiltIn(orderId, productId), undefined, [
    orderId,
    productId,
  ]);
  return data;
}

async function readBuiltIn(orderId: string, productId?: string): Promise<string[]> {
  const exchanges = [...((await Api.get('ComponentExchange'))?.values() ?? [])];
  const elsewhere = exchanges.filter(
    ({ ObjectId, NewProductId }) => ObjectId !== orderId && isSameProduct(NewProductId, productId),
  );
  return [...findBuiltIn(elsewhere)];
}
