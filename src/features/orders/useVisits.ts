import { useEffect, useState } from 'react';
import { logFailure } from '~/core/log';
import { report } from '~/core/report';
import { useNavigation } from '~/routing/useNavigation';
import type { ERoute } from '~/schema';

/** For screens that open others in their stack and wait for what these answer. */
export function useVisits() {
  const navigation = useNavigation();
  const [visits] = useState(() => ({ isOver: false, waiting: new Set<() => void>() }));
  useEffect(() => {
    visits.isOver = false;
    return () => {
      visits.isOver = true;
      for (const giveUp of visits.waiting) giveUp();
    };
  }, [visits]);
  const isOpen = (name: ERoute) =>
    !visits.isOver && navigation.getState().routes.some(route => route.name === name);

  /** Without its screen nothing could be answered, and nobody would know why. */
  function open(...to: Parameters<typeof navigation.navigate>) {
    navigation.navigate(...to);
    const [name] = to;
    if (isOpen(name)) return;
    logFailure('Cannot open a screen that the work needs: ', name);
    report('error', 'screens:Error.description');
  }

  /**
   * Resolves with the answer of a route that `ask` opens, or that is open already. However the route is left without an
   * answer, by its own button, the header or the system: that is none. So is the end of the calling screen.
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
