import { useEffect, useLayoutEffect, useState } from 'react';
import { addNewRef, getRef, type Refs, removeOldRef } from '~/core/helpers/refs';

/**
 * The way from anywhere to a component that shows something. One such host is mounted at the root, and a screen may
 * mount one more: a call reaches the one that mounted last and is still there, and is dropped where there is none.
 */
export function createHosts<Content extends object>() {
  let refs: Refs<(content?: Content) => void> = [];
  return {
    show: (content: Content) => getRef(refs)?.(content),
    hide: () => getRef(refs)?.(),
    mount(host: (content?: Content) => void) {
      refs = addNewRef(refs, host);
      return () => {
        refs = removeOldRef(refs, host);
      };
    },
  };
}

/**
 * Makes the calling component a host. Answers what it is to show, and how to hide that; with a duration it hides by
 * itself, each content after its full time.
 */
export function useHost<Content extends object>(
  hosts: ReturnType<typeof createHosts<Content>>,
  duration?: number,
) {
  const [content, setContent] = useState<Content>();
  useLayoutEffect(() => hosts.mount(setContent), [hosts]);
  useEffect(() => {
    if (!content || !duration) return;
    const timer = setTimeout(setContent, duration);
    return () => clearTimeout(timer);
  }, [content, duration]);
  // Not what has come in its place meanwhile, as when an alert's button opens another alert.
  const hide = () => setContent(current => (current === content ? undefined : current));
  return [content, hide] as const;
}
