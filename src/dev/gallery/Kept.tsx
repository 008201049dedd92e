import { type ReactNode, useState } from 'react';

interface Bound<Value> {
  value: Value;
  onChange(value: Value): void;
}

/** Keeps the value of a controlled input. */
export function Kept<Value>({ of, children }: { of: Value; children: (bound: Bound<Value>) => ReactNode }) {
  const [value, onChange] = useState<Value>(of);
  return children({ value, onChange });
}
