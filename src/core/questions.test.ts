/*
 * Checks in which order questions are asked, what becomes of a waiting one at a logout, and how an
 * alert's buttons turn into an answer. The tests register dialogs of their own. The first two hold
 * back the promise of `untilInLists`, and so decide when the order is closed.
 */
import { expect, test, vi } from 'vitest';
import { startSession } from '~/platform';
import { registerDialogs } from './dialogs';
import { ask, askInTurn } from './questions';

test('the app asks one question after the other, and only while no order is open', async () => {
  const steps: string[] = [];
  let isOrderOpen = true;
  let leave = () => {};
  const left = new Promise<void>(resolve => {
    leave = resolve;
  });
  registerDialogs({ untilInLists: async () => isOrderOpen && left });
  let answer = () => {};
  const converse = (name: string) => () => {
    steps.push(name);
    // Each conversation ends by failing, which has to free the turn for the next one too.
    // `askInTurn` catches the failure, so `Promise.all` below still resolves.
    return new Promise<void>((_, reject) => {
      answer = () => reject(new Error('Not stored.'));
    });
  };
  const asked = [
    askInTurn(converse('first')),
    askInTurn(converse('second')),
    askInTurn(converse('about the order'), () => true),
  ];
  // The third one is welcome beside an open order, so it overtakes the two before it.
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

test('after a logout, the app asks nothing that it wanted to ask before', async () => {
  let leave = () => {};
  const left = new Promise<void>(resolve => {
    leave = resolve;
  });
  const untilInLists = vi.fn(() => left);
  registerDialogs({ untilInLists });
  const asked: string[] = [];
  askInTurn(async () => asked.push('before'));
  // The question has to be waiting for `left` before the new session starts.
  await expect.poll(() => untilInLists.mock.calls).toHaveLength(1);
  startSession();
  leave();
  await askInTurn(async () => asked.push('after'));
  expect(asked).toEqual(['after']);
});

// The numbers are places in the list of buttons, where `ask` puts "no" before "yes".
test.each([
  ['yes', 1, true],
  ['no', 0, false],
  ['nothing', undefined, false],
])('a question that is answered with %s', async (_, button, answer) => {
  registerDialogs({
    showAlert: (_title, _text, buttons, _canClose, close) =>
      button === undefined ? close?.() : buttons[button]?.onPress(),
  });
  expect(await ask('Delete?', 'There are pictures.', { text: 'Delete' })).toBe(answer);
});
