/*
 * Runs forms with drafts through a started app that restarts, logs out and changes users. A form
 * here is a plain object whose `text` the draft code reads and later overwrites. `openDraft`
 * brings input back in the background, so the tests poll for text that should come. Where none
 * should come, they first await `storeDrafts`, which waits for the same read of the held drafts.
 */
import { expect, onTestFinished, test } from 'vitest';
import { bridge } from '~/platform';
import { startApp } from '~tests/app';
import { PASSWORD } from '~tests/device';
import { openDraft, storeDrafts } from './drafts';
import { GlobalContext } from './globalContext';
import { logIn } from './login';

const [ADA, BOB] = ['ada@example.com', 'bob@example.com'];

async function start() {
  const users = { [ADA]: PASSWORD, [BOB]: PASSWORD };
  const User = [{ Email: BOB, Settings: { IsUserActive: true } }];
  const app = await startApp({ user: ADA, cloud: { users, records: { User } } });
  onTestFinished(() => app.stop());
  return app;
}

/** Opens a form with one field, into which the user types this text. */
function open(name: string, text = '') {
  const form = { text };
  const restore = (input: string) => void Object.assign(form, { text: input });
  return Object.assign(form, { close: openDraft(name, () => form.text || undefined, restore) });
}

test('a form gets its input back once after the app has ended, unless it was saved or left before', async () => {
  const app = await start();
  const comment = open('comment', 'The seal is worn');
  open('request', 'It drips');
  await storeDrafts();
  comment.close();
  await app.restart();
  const request = open('request');
  await expect.poll(() => request.text).toBe('It drips');

  // It couldn't be drawn with that.
  await app.restart();
  // The request hadn't stood for a second before this restart, so its draft, deleted before it was
  // restored, wasn't stored again.
  const forms = [open('comment'), open('request'), open('order', 'A new pump')];
  await storeDrafts();
  expect(forms.map(({ text }) => text)).toEqual(['', '', 'A new pump']);
});

test('a form that was left before its input came gets it the next time', async () => {
  const app = await start();
  open('comment', 'The seal is worn');
  await storeDrafts();
  await app.restart();
  // Closed before the held drafts have been read, this form takes nothing, and the draft stays on
  // the device.
  open('comment').close();
  const late = open('comment');
  const { call } = bridge();
  // Closes the form just as its draft is being deleted. The draft is still in `left` then, so the
  // write started by `close` stores it again after this deletion.
  bridge().call = (...asked) => {
    if (asked[0].method === 'deleteGlobalContextData') {
      bridge().call = call;
      late.close();
    }
    call(...asked);
  };
  await expect.poll(() => bridge().call === call).toBe(true);
  await app.restart();
  const again = open('comment');
  await expect.poll(() => again.text).toBe('The seal is worn');
});

test('input that comes back while the user goes to another app outlives the end of this one', async () => {
  const app = await start();
  open('comment', 'The seal is worn');
  await storeDrafts();
  for (let times = 0; times < 2; times++) {
    await app.restart();
    const form = open('comment');
    // Counts as an exit while `take` is at work, so `take` stores the draft once more after
    // deleting it. The second round depends on what the first has stored again.
    await storeDrafts();
    await expect.poll(() => form.text).toBe('The seal is worn');
  }
});

test('input that has stood in its form for a second outlives another end of the app', async () => {
  const app = await start();
  const isKept = async () => Boolean(await GlobalContext.read(`drafts~${ADA}`));
  open('comment', 'The seal is worn');
  await storeDrafts();
  for (let times = 0; times < 2; times++) {
    await app.restart();
    const form = open('comment');
    await expect.poll(() => form.text).toBe('The seal is worn');
    // `take` deletes the draft before `restore` runs. The form's own input is stored about a
    // second later.
    expect(await isKept()).toBe(false);
    await expect.poll(isKept).toBe(true);
  }
});

test('what stands in an open form at a logout waits for its owner, and no other user sees it', async () => {
  const { store } = await start();
  const form = open('comment', 'The seal is worn');
  await store.dispatch.app.logoutUser(false);
  // The form belongs to the session that has ended, so `close` stores nothing and the draft stays
  // under ADA's key.
  form.close();
  await logIn({ email: BOB, password: PASSWORD });
  const other = open('comment');
  await storeDrafts();
  expect(other.text).toBe('');
  await store.dispatch.app.logoutUser(false);
  await logIn({ email: ADA, password: PASSWORD });
  const own = open('comment');
  await expect.poll(() => own.text).toBe('The seal is worn');
});
