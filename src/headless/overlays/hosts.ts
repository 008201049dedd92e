import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { shallowEqual } from 'react-redux';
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

type Hosts<Content extends object> = ReturnType<typeof createHosts<Content>>;

/**
 * Makes the calling component a host. Answers the content to show and a function that hides it. Content that is waiting for
 * an answer comes back once what has covered it is closed.
 */
export function useHost<Content extends object>(
  hosts: Hosts<Content>,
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
  // When the button of an alert opens another one, the first must not hide the second.
  const hide = () => setContents(shown => shown.filter(other => other !== content));
  return [content, hide] as const;
}

/** How long a short message shows, in milliseconds. */
const SHOWN = 3000;

/**
 * Makes the calling component the host of short messages, and answers the one to show. A failure stays for its time, and
 * what is reported meanwhile follows it. Any other message gives way to the next one.
 */
export function useMessages<Content extends object>(
  hosts: Hosts<Content>,
  isFailure: (content: Content) => boolean,
): Content | undefined {
  const [contents, setContents] = useState<Content[]>([]);
  const [content] = contents;
  const stays = useRef(isFailure);
  useLayoutEffect(
    () =>
      hosts.mount(next =>
        setContents(([shown, ...following]) => {
          if (!next) return [];
          if (!shown || !stays.current(shown)) return [...following, next];
          // The same failure at another try has its whole time again.
          if (shallowEqual(shown, next)) return [next, ...following];
          // Several parts of one action may fail for the same reason.
          const isKnown = following.some(other => shallowEqual(other, next));
          return isKnown ? [shown, ...following] : [shown, ...following, next];
        }),
      ),
    [hosts],
  );
  useEffect(() => {
    if (!content) return;
    const timer = setTimeout(() => setContents(shown => shown.filter(other => other !== content)), SHOWN);
    return () => clearTimeout(timer);
  }, [content]);
  return content;
}
