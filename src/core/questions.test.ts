import { expect, test } from 'vitest';
import { registerDialogs } from './dialogs';
import { askInTurn } from './questions';

test('the app asks one question after the other, and only while no order is open', async () => {
  const steps: string[] = [];
  let isOrderOpen = true;
  let leave = () => {};
  const left = new Promise<void>(resolve => {
    leave = resolve;
  });
  registerDialogs({ untilInLists: async () => isOrderOpen && left });
  let answer = () => {};
  const ask = (name: string) => () => {
    steps.push(name);
    return new Promise<void>((_, reject) => {
      answer = () => reject(new Error('Not stored.'));
    });
  };
  const asked = [
    askInTurn(ask('first')),
    askInTurn(ask('second')),
    askInTurn(ask('about the order'), () => true),
  ];
  await expect.poll(() => steps).toEqual(['about the order']);
  isOrderOpen = false;
  leave();
  for (const next of ['first', 'second']) {
    answer();
    await expect.poll(() => steps.at(-1)).toBe(next);
  }
  answer();
  await Promise.all(asked);
  expect(steps).toHaveLength(3);
});
