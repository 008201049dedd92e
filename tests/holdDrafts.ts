import { bridge } from '~/platform';

/** Makes the device so busy that it doesn't answer what forms ask about their drafts, until the answered function is called. */
export function holdDrafts() {
  const { call } = bridge();
  const held: (() => void)[] = [];
  bridge().call = (...asked) => {
    if (String(asked[0].parameters?.key).startsWith('drafts~')) held.push(() => call(...asked));
    else call(...asked);
  };
  return () => {
    bridge().call = call;
    for (const answer of held) answer();
  };
}
