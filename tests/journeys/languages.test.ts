/*
 * One user per language goes through an order, its report and the menu, and each screen visited is
 * checked for faults and for leftover English. The catalogues serve twice: they give the names to
 * press, and they tell which shown texts are English though a translation exists or is missing. At
 * the end the report is read from the cloud and must have headings in the customer's language.
 */
import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { translationCatalogue } from '~/i18n/catalogues';
import { cleaningJob } from '~host/demo/colleagues';
import { AYLIN, CAMILLE, CARMEN, DAAN, RAFAEL } from '~host/demo/people';
import { press } from '~tests/everyScreen';
import { logIn, openMenu, prepareJourneys, untilReady } from '~tests/journey';
import { readPdf } from '~tests/readPdf';
import { findFaults } from '~tests/screenFaults';
import { textsOf } from '~tests/texts';

/**
 * English is what the others are compared with, so it has no run of its own. A new catalogue is
 * tested once it has a user in the list below.
 */
type Language = Exclude<keyof typeof translationCatalogue, 'EN'>;

const start = prepareJourneys();

const people: [Language, string][] = [
  ['DE', AYLIN],
  ['ES', CARMEN],
  ['FR', CAMILLE],
  ['NL', DAAN],
  ['PT', RAFAEL],
];

/** These stay English in every language: labels of the demo, and texts without a translation. */
const english = ['Note', 'Repair', 'Low', 'Open', 'In work', 'Inspection', 'Pressure falls by 0.2 bar a day'];

/** A test whether a shown text was made from one of these. The case doesn't count, since headers change it. */
function isOneOf(texts: string[]) {
  // Texts become patterns: "{{count}} images" turns into ".* images". One like "{{from}} - {{to}}"
  // is dropped, because without three letters in a row it would match nearly anything. The
  // escaping spares curly brackets, as the placeholders are replaced after it.
  const patterns = texts
    .filter(text => /[a-z]{3}/i.test(text.replace(/{{\w+}}/g, '')))
    .map(text =>
      text
        .trim()
        .replace(/[.*+?^$()|[\]\\]/g, '\\$&')
        .replace(/{{\w+}}/g, '.*'),
    );
  // The pattern covers the whole text, so "Open" doesn't match "Open orders".
  const pattern = new RegExp(`^(${patterns.join('|')})$`, 'i');
  return (shown: string) => pattern.test(shown);
}

/** Finds texts in English for which the language has its own. */
function findEnglish(language: Language) {
  const own = new Map(textsOf(translationCatalogue[language]));
  // A text can be English under one key and the language's own under another. Such a text is no
  // fault.
  const isOwn = isOneOf([...own.values(), ...english]);
  // Texts are compared by key. Equal ones are left out, while a key the language lacks stays in,
  // so a missing translation is found, too.
  const isEnglish = isOneOf(
    textsOf(translationCatalogue.EN).flatMap(([key, text]) => (own.get(key) === text ? [] : text)),
  );
  return async (page: Page) => {
    const shown = await page
      .locator('[dir=auto]')
      .filter({ visible: true })
      .evaluateAll(texts => texts.map(text => text.textContent?.trim() ?? ''));
    return shown.filter(text => isEnglish(text) && !isOwn(text)).map(text => `is English: ${text}`);
  };
}

test.concurrent.for(people)(
  'the screens speak %s',
  { timeout: 300_000 },
  async ([language, email], { expect }) => {
    const { page, cloud } = await start('phone', { isMobile: true });
    // Later entries win, so the language replaces English, and English remains where a key has no
    // translation.
    const texts = new Map([...textsOf(translationCatalogue.EN), ...textsOf(translationCatalogue[language])]);
    const pressText = (key: string) => press(page, texts.get(key) ?? key);
    const findLeftOvers = findEnglish(language);
    const look = async (place: string) => {
      await page.waitForTimeout(300);
      // Polled, because a screen may still be loading. The place is named when the check fails.
      await expect
        .poll(async () => [...(await findFaults(page)), ...(await findLeftOvers(page))], { message: place })
        .toEqual([]);
      // Pictures are taken on request, by naming a folder in SHOTS.
      if (process.env.SHOTS) await page.screenshot({ path: `${process.env.SHOTS}/${language}-${place}.png` });
    };

    await logIn(page, email);
    await untilReady(page);
    await look('orders');
    await page.getByText(String(cleaningJob(email))).click();
    await look('order');
    await pressText('commons.startWork');
    // The status names come with the demo's data, in English or German, whatever the app's
    // language is.
    await page.getByRole('menuitem', { name: /^In (work|Arbeit)$/ }).click();
    await page.getByText(texts.get('commons.finish') ?? '', { exact: true }).waitFor();
    for (const card of ['comments', 'products', 'times', 'followUpTask', 'images']) {
      await pressText(`cards.${card}.title`);
      await look(card);
      await pressText('commons.back');
    }

    await pressText('commons.finish');
    await page.getByRole('menuitem', { name: /^(Finished|Erledigt)$/ }).click();
    await look('times of the order');
    await pressText('commons.save');
    await pressText('commons.continue');
    const next = page.getByRole('button', { name: texts.get('commons.next'), exact: true });
    const send = page.getByRole('button', { name: texts.get('screens.Signature.finish'), exact: true });
    // This customer reads another language than the technician.
    const ofReport = language === 'FR' ? 'DE' : language;
    if (ofReport !== language) {
      await page
        .getByRole('combobox', { name: texts.get('screens.Signature.userSettings.language') })
        .click();
      await page.getByRole('option', { name: ofReport, exact: true }).click();
    }
    // The number of steps isn't fixed here: each is checked and left until the button for sending
    // shows.
    for (let step = 1; !(await send.isVisible()); step++) {
      await look(`report ${step}`);
      await next.click();
    }
    await look('report');
    await send.click();
    await send.waitFor({ state: 'detached' });
    const findReport = () => cloud.records.list('Attachment').find(({ Extension }) => Extension === 'pdf');
    await expect.poll(findReport).toBeDefined();
    // The data has a prefix that ends with a comma, and the file follows it.
    const report = await readPdf(findReport()?.Data?.split(',')[1]);
    const labels = new Map(textsOf(translationCatalogue[ofReport]));
    for (const name of ['title', 'businessPartnerDetails.title', 'timeConfirmation.title'])
      expect(report.text).toContain(labels.get(`serviceReport.${name}`));

    // Logging out would end the run, and the orders have been checked already.
    const entries = page.getByTestId(/^drawer\.(?!container|logout|orders)/);
    await openMenu(page);
    await look('menu');
    const count = await entries.count();
    for (let place = 0; place < count; place++) {
      // The menu is still open for the first entry. Each later one needs it opened again.
      if (place) await openMenu(page);
      await entries.nth(place).click();
      await look(`entry ${place + 1}`);
    }
  },
);
