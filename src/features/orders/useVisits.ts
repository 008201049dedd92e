import { useEffect, useState } from 'react';
import { logFailure } from '~/core/log';
import { report } from '~/core/report';
import { useNavigation } from '~/routing/useNavigation';
import type { ERoute } from '~/schema';

/** For screens that open others in their stack and wait for their answers. */
export function useVisits() {
  const navigation = useNavigation();
  const [visits] = useState(() => ({
    isOver: false,
    waiting: new Set<() => void>(),
    /** The keys of the opened routes, since the user can open another screen of the same name in their place. */
    keys: new Map<ERoute, string>(),
  }));
  useEffect(() => {
    visits.isOver = false;
    return () => {
      visits.isOver = true;
      for (const giveUp of visits.waiting) giveUp();
    };
  }, [visits]);
  const isOpen = (name: ERoute) =>
    !visits.isOver && navigation.getState().routes.some(({ key }) => key === visits.keys.get(name));

  /** If the screen doesn't open, nothing could answer. Then this logs the reason and tells the user. */
  function open(...to: Parameters<typeof navigation.navigate>) {
    navigation.navigate(...to);
    const [name] = to;
    const opened = navigation.getState().routes.findLast(route => route.name === name);
    if (opened) visits.keys.set(name, opened.key);
    if (isOpen(name)) return;
    logFailure('Cannot open a screen that the work needs: ', name);
    report('error', 'screens:Error.description');
  }

  /**
   * Resolves with the answer of a screen that `ask` opens or that is already open. If the screen is closed without an
   * answer, in whatever way, or if the calling screen is closed, this resolves with undefined.
   */
  const waitFor = <Answer>(name: ERoute, ask: (answer: (given: Answer) => void) => void) =>
    new Promise<Answer | undefined>(resolve => {
      const stopListening = navigation.addListener('state', () => isOpen(name) || answer());
      function answer(given?: Answer) {
        stopListening();
        visits.waiting.delete(answer);
        resolve(given);
      }
      visits.waiting.add(answer);
      ask(answer);
      if (!isOpen(name)) answer();
    });

  return { open, waitFor };
}
