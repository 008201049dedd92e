import { type ReactNode, Suspense, use, useEffect, useState } from 'react';

interface Props {
  isFrozen: boolean;
  children?: ReactNode;
}

/**
 * Hides its children. They keep their state, but aren't rendered again until they are shown. What has changed together with
 * that is still rendered: a form whose input was just stored must no longer ask whether to leave it.
 */
export function Freeze({ isFrozen, children }: Props) {
  const [never] = useState(() => new Promise<never>(() => undefined));
  const [isStill, setStill] = useState(isFrozen);
  useEffect(() => setStill(isFrozen), [isFrozen]);
  return (
    <Suspense>
      <Frozen until={never} isFrozen={isFrozen && isStill}>
        {children}
      </Frozen>
    </Suspense>
  );
}

function Frozen({ isFrozen, until, children }: Props & { until: Promise<never> }) {
  if (isFrozen) use(until);
  return children;
}
