import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { testIds } from '~/components/testIds';
import { LENA } from '~host/demo/people';
import { logIn, prepareJourneys, untilFetched, untilReady } from './journey';
import { BUILD } from './server';

/**
 * The build, and another one to compare it with. They take turns, since the speed of a machine changes all the time. See
 * docs/speed.md.
 */
const builds = [BUILD, process.env.OTHER_BUILD].filter(build => build !== undefined);

const STARTS = 10;

declare global {
  /** What the page has asked the host since it was loaded. */
  var asked: string[];
}

/** Runs in the page before the app. */
function watchStart(card: string) {
  globalThis.asked = [];
  const { postMessage } = Worker.prototype;
  Worker.prototype.postMessage = function (message) {
    if (message.call) asked.push(JSON.stringify(message.call));
    postMessage.call(this, message);
  };
  const watch = new MutationObserver(() => {
    if (!document.querySelector(card) || document.getElementById('splash')) return;
    watch.disconnect();
    // After the next frame, which shows it.
    requestAnimationFrame(() => setTimeout(() => sessionStorage.setItem('shown', `${Date.now()}`)));
  });
  watch.observe(document, { childList: true, subtree: true });
}

/** Starts the app. Answers how many milliseconds have passed until the first card showed. */
async function measureStart(page: Page, isNewSession: boolean) {
  await page.evaluate(isNewSession => {
    if (isNewSession) sessionStorage.clear();
    sessionStorage.removeItem('shown');
    sessionStorage.setItem('begun', `${Date.now()}`);
    location.reload();
  }, isNewSession);
  const time = await page.waitForFunction(() => {
    const { begun, shown } = sessionStorage;
    return shown && shown - begun;
  });
  await untilReady(page);
  await readAsked(page);
  return Number(await time.jsonValue());
}

/** Answers what the page has asked the host, once it has asked nothing more for a second. */
async function readAsked(page: Page) {
  const read = () => page.evaluate(() => asked);
  let [last, now] = [[] as string[], await read()];
  while (now.length > last.length) {
    await page.waitForTimeout(1000);
    [last, now] = [now, await read()];
  }
  return now;
}

const median = (values: number[]) => values.toSorted((one, other) => one - other)[values.length >> 1];

const start = prepareJourneys();

test.each([1, 4])('the first card after a start, with a processor slowed %i times', async rate => {
  const open = async (build: string) => {
    const { page } = await start('phone', {}, build);
    await page.addInitScript(watchStart, `[data-testid="${testIds.order.title}-0"]`);
    await logIn(page, LENA);
    await untilReady(page);
    await untilFetched(page);
    const browser = await page.context().newCDPSession(page);
    await browser.send('Emulation.setCPUThrottlingRate', { rate });
    await measureStart(page, true);
    return { build, page, inNewSession: [] as number[], afterReload: [] as number[] };
  };
  const devices = await Promise.all(builds.map(open));
  for (let turn = 0; turn < STARTS; turn++)
    for (const { page, inNewSession, afterReload } of devices) {
      inNewSession.push(await measureStart(page, true));
      afterReload.push(await measureStart(page, false));
    }
  const results = devices.map(async ({ build, page, inNewSession, afterReload }) => {
    const questions = await readAsked(page);
    return {
      build,
      'new session (ms)': median(inNewSession),
      'reload (ms)': median(afterReload),
      questions: questions.length,
      'asked before': questions.length - new Set(questions).size,
    };
  });
  // biome-ignore lint/suspicious/noConsole: the result
  console.table(await Promise.all(results));
});
