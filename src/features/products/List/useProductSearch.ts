import { useEffect, useRef, useState } from 'react';
import { latestOnly } from '~/core/async';
import { store } from '~/core/store';
import type { ProductRow } from '../rules/rows';

/** Milliseconds between the last key and the search. */
const PAUSE = 500;

/** The products that a search finds. Without a text these are the first ones in stock. */
export function useProductSearch() {
  const [text, setText] = useState('');
  const [first, setFirst] = useState<ProductRow[]>([]);
  const [found, setFound] = useState<ProductRow[]>();
  const [startSearch] = useState(latestOnly);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const { searchProducts, findProduct } = store.dispatch.products;

  useEffect(() => {
    searchProducts('').then(setFirst);
    return () => clearTimeout(timer.current);
  }, [searchProducts]);

  /** Answers undefined if the user has searched for something else meanwhile. */
  async function run(search: Promise<ProductRow[]>) {
    const isLatest = startSearch();
    const rows = await search;
    if (!isLatest()) return undefined;
    setFound(rows);
    return rows;
  }

  return {
    text,
    rows: found ?? first,
    type(typed: string) {
      clearTimeout(timer.current);
      setText(typed);
      startSearch();
      if (typed.trim()) timer.current = setTimeout(() => run(searchProducts(typed)), PAUSE);
      else setFound(undefined);
    },
    scan(code: string) {
      clearTimeout(timer.current);
      setText(code);
      return run(findProduct(code));
    },
  };
}
