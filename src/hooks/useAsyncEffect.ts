import { type DependencyList, useLayoutEffect, useState } from 'react';
import { latestOnly } from '~/core/async';
import { logFailure } from '~/core/log';

interface Loaded<Data> {
  loading: boolean;
  data?: Data;
  error?: unknown;
}

/** Loads data when the component mounts and whenever a dependency changes. The old data is dropped first. */
export function useAsyncEffect<Data>(
  run: () => Promise<Data>,
  cleanup?: () => void,
  dependencies: DependencyList = [],
): Loaded<Data> {
  const [state, setState] = useState<Loaded<Data>>({ loading: true });
  const [startLoad] = useState(latestOnly);

  const load = async () => {
    const isLatest = startLoad();
    setState({ loading: true });
    try {
      const data = await run();
      if (isLatest()) setState({ loading: false, data });
    } catch (error) {
      logFailure('err in useAsyncEffect promise: ', error);
      if (isLatest()) setState({ loading: false, error });
    }
  };
  useLayoutEffect(
    () => {
      load();
      return cleanup;
    },
    // biome-ignore lint/correctness/useExhaustiveDependencies: the caller says what it depends on
    dependencies,
  );

  return state;
}
