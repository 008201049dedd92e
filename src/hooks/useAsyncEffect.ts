import { type DependencyList, useLayoutEffect, useRef, useState } from 'react';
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
  const loaded = useRef<DependencyList>(undefined);
  useLayoutEffect(
    () => {
      // This also runs when a hidden screen is shown again. Its data are still there then, and so is what the user typed.
      const isLoaded = loaded.current?.every((value, index) => Object.is(value, dependencies[index]));
      loaded.current = dependencies;
      if (!isLoaded) load();
      return cleanup;
    },
    // biome-ignore lint/correctness/useExhaustiveDependencies: the caller says what it depends on
    dependencies,
  );

  return state;
}
