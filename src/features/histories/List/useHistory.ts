import { useEffect, useRef, useState } from 'react';
import { Integration } from '~/core/integration';
import { getLanguage } from '~/i18n';
import type { IntegrationName } from '~/schema';
import { noPages, PAGE_SIZE, type Pages, readPages } from './readPages';

/** Milliseconds between the last key and the search. */
const PAUSE = 500;

export interface HistoryQuery<Entry> {
  integration: IntegrationName;
  /** The fields that name the asset. */
  assetFields: string[];
  assetId: string;
  /** The fields in which a search looks, besides those of the asset. */
  searchFields: string[];
  search: string;
  sort: string;
  orderBy: 'asc' | 'desc';
  /** Brings the cloud's answer into its described form. */
  toEntries: (answer: unknown) => Entry[] | undefined;
  getId: (entry: Entry) => string | undefined;
}

/** What the cloud knows of an asset, page by page. Another asset, search or sorting begins a new list. */
export function useHistory<Entry>(query: HistoryQuery<Entry>) {
  const { integration, assetFields, assetId, searchFields, sort, orderBy } = query;
  const search = query.search.trim();
  const [pages, setPages] = useState<Pages<Entry>>(noPages);
  const reader = useRef<ReturnType<typeof readPages<Entry>>>(undefined);
  const searched = useRef(search);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the fields of a list are always the same
  useEffect(() => {
    const toCondition = (key: string[], value: string) => ({ key, value, comparator: 0, operator: 1 });
    const conditions = [toCondition(assetFields, assetId)];
    if (search) conditions.push(toCondition([...assetFields, ...searchFields], search));
    const ask = (page: number) =>
      Integration.call(integration, {
        language: getLanguage(),
        options: {
          page,
          pageLimit: PAGE_SIZE,
          query: conditions,
          sortOptions: [{ sortField: sort, sortOrder: orderBy, comparator: 0, operator: 1 }],
        },
      });
    const own = readPages<Entry>({ ask, toEntries: query.toEntries, getId: query.getId, show: setPages });
    reader.current = own;
    setPages(noPages);
    const timer = setTimeout(own.next, search === searched.current ? 0 : PAUSE);
    searched.current = search;
    return () => {
      clearTimeout(timer);
      own.stop();
    };
  }, [assetId, search, sort, orderBy]);
  return { ...pages, nextPage: () => void reader.current?.next() };
}
