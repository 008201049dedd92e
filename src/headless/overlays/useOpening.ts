import { useRef, useState } from 'react';

interface Opening {
  onOpen?: () => void;
  onClose?: () => void;
}

/**
 * The state of a component that its `ref` shows and hides. `shown` counts the calls of `show` and is 0 while the component
 * is hidden. The functions never change: a new handle at every render would call a `ref` function without end.
 */
export function useOpening(callbacks: Opening) {
  const [shown, setShown] = useState(0);
  const latest = useRef({ ...callbacks, shown });
  latest.current = { ...callbacks, shown };
  const [functions] = useState(() => ({
    show() {
      setShown(count => count + 1);
      latest.current.onOpen?.();
    },
    hide() {
      setShown(0);
      latest.current.onClose?.();
    },
    isVisible: () => latest.current.shown > 0,
  }));
  return { shown, ...functions };
}
