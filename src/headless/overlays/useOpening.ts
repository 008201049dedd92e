import { useRef, useState } from 'react';

interface Opening {
  onOpen?: () => void;
  onClose?: () => void;
}

/**
 * The state of something that opens and closes by its reference. `shown` counts the calls to show it and is 0 while it is
 * hidden. The functions stay the same ones, so that a handle made of them is made only once.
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
