import { type ReactNode, Suspense, use, useState } from 'react';

interface Props {
  isFrozen: boolean;
  children?: ReactNode;
}

/** Hides its children. They keep their state, but aren't rendered again until they are shown. */
export function Freeze(props: Props) {
  const [never] = useState(() => new Promise<never>(() => undefined));
  return (
    <Suspense>
      <Frozen until={never} {...props} />
    </Suspense>
  );
}

function Frozen({ isFrozen, until, children }: Props & { until: Promise<never> }) {
  if (isFrozen) use(until);
  return children;
}
