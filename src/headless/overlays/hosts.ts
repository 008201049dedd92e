import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { addNewRef, getRef, type Refs, removeOldRef } from '~/core/helpers/refs';

/**
 * Lets any code show an alert, modal or toast. The components that draw them are the hosts: one is mounted at the root,
 * and a screen may mount another. A call reaches the host that was mounted last. Without a host nothing happens.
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
 * Makes the calling component a host. Answers the content to show and a function that hides it. With a duration, in
 * milliseconds, the content hides automatically. Content that is waiting for an answer comes back once what has covered it
 * is closed.
 */
export function useHost<Content extends object>(
  hosts: ReturnType<typeof createHosts<Content>>,
  duration?: number,
  isWaiting: (content: Content) => boolean = () => false,
) {
  const [contents, setContents] = useState<Content[]>([]);
  const content = contents.at(-1);
  const wait = useRef(isWaiting);
  useLayoutEffect(
    () =>
      hosts.mount(next =>
        setContents(shown => (next ? [...shown.filter(wait.current), next] : shown.slice(0, -1))),
      ),
    [hosts],
  );
  useEffect(() => {
    if (!content || !duration) return;
    const timer = setTimeout(() => setContents([]), duration);
    return () => clearTimeout(timer);
  }, [content, duration]);
  // When the button of an alert opens another one, the first must not hide the second.
  const hide = () => setContents(shown => shown.filter(other => other !== content));
  return [content, hide] as const;
}
