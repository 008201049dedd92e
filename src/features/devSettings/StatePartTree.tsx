import { lazy, Suspense, useSyncExternalStore } from 'react';
import { Spinner } from '~/components/Spinner';
import { store } from '~/core/store';
import type { Path } from '~/device/StateTree';
import { jsonTheme } from './jsonTheme';
import { readState, toText } from './stateEdits';

const StateTree = lazy(() => import('~/device/StateTree'));

interface StatePartTreeProps {
  /** Where the shown part is in the store. */
  top: Path;
  /** Receives the path from the store to the pressed key. */
  onLongPress?: (path: Path) => void;
}

export function StatePartTree({ top, onLongPress }: StatePartTreeProps) {
  const state = useSyncExternalStore(store.subscribe, () => readState(top));
  return (
    <Suspense fallback={<Spinner />}>
      <StateTree
        data={state}
        theme={jsonTheme}
        toText={(value, path) => toText(value, [...top, ...path])}
        onLongPress={path => onLongPress?.([...top, ...path])}
      />
    </Suspense>
  );
}
