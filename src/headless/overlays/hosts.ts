import { useEffect, useLayoutEffect, useState } from 'react';
import { shallowEqual } from 'react-redux';
import { registerDialogs } from '~/core/dialogs';
import { addNewRef, getRef, type Refs, removeOldRef } from '~/core/helpers/refs';

/** What one call has shown. */
interface Shown<Content> {
  key: number;
  content: Content;
}

/** Answers what is open once the next has been added. */
type Add<Content> = (open: Shown<Content>[], next: Shown<Content>) => Shown<Content>[];

type Host<Content> = (change: (open: Shown<Content>[]) => Shown<Content>[]) => void;

let calls = 0;

/** Empties the hosts of each kind. */
const emptying: (() => void)[] = [];
registerDialogs({
  closeAll: () => {
    for (const empty of emptying) empty();
  },
});

/**
 * Lets any code show an alert, modal or toast. The components that draw them are the hosts: one is mounted at the root,
 * and a screen may mount another. A call reaches the host that was mounted last. Without a host nothing happens.
 */
export function createHosts<Content extends object>(add: Add<Content>) {
  let refs: Refs<Host<Content>> = [];
  emptying.push(() => {
    for (const { current } of refs) current?.(() => []);
  });
  return {
    /** Answers how to hide this content, whatever covers it by then. */
    show(content: Content) {
      const host = getRef(refs);
      const next = { key: ++calls, content };
      host?.(open => add(open, next));
      return () => host?.(open => open.filter(other => other !== next));
    },
    /** Hides what was shown last. */
    hide: () => getRef(refs)?.(open => open.slice(0, -1)),
    mount(host: Host<Content>) {
      refs = addNewRef(refs, host);
      return () => {
        refs = removeOldRef(refs, host);
      };
    },
  };
}

type Hosts<Content extends object> = ReturnType<typeof createHosts<Content>>;

/** Makes the calling component a host. Answers what is open, the newest last, and a function that changes it. */
export function useHost<Content extends object>(hosts: Hosts<Content>) {
  const [open, change] = useState<Shown<Content>[]>([]);
  useLayoutEffect(() => hosts.mount(change), [hosts]);
  return [open, change] as const;
}

/** How long a short message shows, in milliseconds. */
const SHOWN = 3000;

/**
 * The hosts of short messages. A failure stays for its time, and what is reported meanwhile follows it. Any other message
 * gives way to the next one.
 */
export const createMessageHosts = <Content extends object>(isFailure: (content: Content) => boolean) =>
  createHosts<Content>(([shown, ...following], next) => {
    if (!shown || !isFailure(shown.content)) return [...following, next];
    const isNext = ({ content }: Shown<Content>) => shallowEqual(content, next.content);
    // The same failure at another try has its whole time again.
    if (isNext(shown)) return [next, ...following];
    // Several parts of one action may fail for the same reason.
    return following.some(isNext) ? [shown, ...following] : [shown, ...following, next];
  });

/** Makes the calling component the host of short messages, and answers the one to show. Draw each as a new one, by its key. */
export function useMessage<Content extends object>(hosts: Hosts<Content>): Shown<Content> | undefined {
  const [[shown], change] = useHost(hosts);
  useEffect(() => {
    if (!shown) return;
    const timer = setTimeout(() => change(open => open.filter(other => other !== shown)), SHOWN);
    return () => clearTimeout(timer);
  }, [shown, change]);
  return shown;
}
