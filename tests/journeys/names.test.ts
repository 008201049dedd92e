import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { translationCatalogue } from '~/i18n/catalogues';
import { Pool, type PoolName } from '~/schema';
import { LENA, MARTA } from '~host/demo/people';
import { press } from '~tests/everyScreen';
import { logIn, prepareJourneys, untilReady } from '~tests/journey';
import { textsOf } from '~tests/texts';

const start = prepareJourneys();

/** Only those in the user's own language are shown: products, some notes, and the types from which a request gets its own. */
const translated: PoolName[] = ['TicketType', 'ProductText', 'HintsType', 'ReadingNote'];

type Label = { Language?: string; Text?: string; Title?: string };

/** Marks a name of the office, so that it can't be taken for a text of the app. */
const mark = (name?: string) => name && `‹${name}›`;

/** Leaves only the English ones of the names in a record. */
function inEnglish(held: unknown): unknown {
  if (Array.isArray(held)) {
    if (!held.some((entry: Label) => entry?.Language)) return held.map(inEnglish);
    return held
      .filter(({ Language }: Label) => Language === 'EN')
      .map((label: Label) => ({ ...label, Text: mark(label.Text), Title: mark(label.Title) }));
  }
  if (!held || typeof held !== 'object') return held;
  return Object.fromEntries(Object.entries(held).map(([name, value]) => [name, inEnglish(value)]));
}

type Cloud = Awaited<ReturnType<typeof start>>['cloud'];

/** The office has written all names in English only. */
function nameInEnglish({ records }: Cloud) {
  for (const pool of Object.values(Pool))
    for (const [key, record] of translated.includes(pool) ? [] : [...records.byKey(pool)])
      if (pool !== 'AssetTexts') records.put(pool, inEnglish(record) as object);
      else if (record.Language !== 'EN') records.remove(pool, key);
      else {
        const Title = mark(String(record.Title));
        records.put('AssetTexts', { ...record, Title });
        records.put('Asset', { ...records.get('Asset', String(record.AssetId)), Title });
      }
}

/** The names on the screen, also those in fields. */
const readNames = async (page: Page) => {
  const texts = page.locator('[dir=auto], input, textarea').filter({ visible: true });
  const found = await texts.evaluateAll(shown =>
    shown.map(element => ('value' in element ? String(element.value) : element.textContent)),
  );
  return [...new Set(found.join('\n').match(/‹[^›]*›/g))].sort();
};

/** Answers a function that finds the text of the app for an English one. Names and titles stay as they are. */
function translate(language: keyof typeof translationCatalogue) {
  const own = new Map(textsOf(translationCatalogue[language]));
  const keys = new Map(
    textsOf(translationCatalogue.EN)
      .map(([key, text]) => [text, key])
      .toReversed() as [string, string][],
  );
  return (english: string) => own.get(keys.get(english) ?? '') ?? english;
}

/** Presses, and a name that appears then. "▾" opens a list. */
type Step = [presses: string[], name: string];

const technician: Step[] = [
  [[], 'Circulation pump 3'],
  [['Filter'], 'Maintenance'],
  [['Cancel', 'Add', 'Create Work Order', '▾Work Order Type'], 'Repair'],
  [['Escape', '▾Priority'], 'Urgent'],
  [['Escape', 'Cancel', 'Pump leaks in the boiler room'], 'Contract'],
  [['Partners'], 'Caretaker'],
  [['back', 'start work'], 'On the way'],
  [['‹In work›'], 'In work'],
  [['Time Capturing', 'Add', '▾Activity Types'], 'Travel there'],
  [['Escape', 'Cancel', 'back', 'Comments', 'Add'], 'Note'],
  [['Cancel', 'back', 'Follow-Up-Tasks', 'Add', '▾Task Type'], 'Order a part'],
  [['Escape', 'Cancel', 'back', 'TH-PUMP-3'], 'Running with limits'],
  [['Classifications'], 'Hydraulics'],
  [['Cancel', 'Ticket history'], 'In progress'],
  [['back', 'back', 'pause', 'Save', 'Menu', 'My Times'], 'Work'],
  [['Menu', 'Requests'], 'Well pump 1'],
  [['Well pump 1 loses water'], 'Pump hall'],
  [['Cancel', 'Menu', 'Assets'], 'Membrane filter'],
];

const teamLead: Step[] = [
  [['Menu', 'Team Backlog'], 'Pump hall'],
  [['Renew the pipes of the pump hall'], 'Open'],
];

test.concurrent.for([
  ['a technician', LENA, technician],
  ['a team lead', MARTA, teamLead],
] as const)(
  '%s whose language the office does not write reads all names',
  { timeout: 600_000 },
  async ([, email, walk], { expect }) => {
    const [english, french] = await Promise.all(
      (['EN', 'FR'] as const).map(async language => {
        // All names of a list are on such a screen, however long the texts between them are.
        const { page, cloud } = await start('phone', { viewport: { width: 390, height: 3000 } });
        nameInEnglish(cloud);
        cloud.records.put('User', { ...cloud.records.get('User', email), Language: language });
        await logIn(page, email);
        await untilReady(page);
        return { page, say: translate(language) };
      }),
    );
    if (!english || !french) throw new Error();
    for (const [presses, name] of walk) {
      for (const { page, say } of [english, french])
        for (const text of presses) {
          const list = page.getByRole('combobox', { name: new RegExp(`^${say(text.slice(1))}`) });
          await (text.startsWith('▾')
            ? list.filter({ visible: true }).last().click()
            : press(page, say(text)));
        }
      await expect.poll(() => readNames(english.page), { message: name }).toContain(mark(name));
      const findMissing = async () => {
        const names = await readNames(french.page);
        return (await readNames(english.page)).filter(known => !names.includes(known));
      };
      await expect.poll(findMissing, { message: name }).toEqual([]);
    }
  },
);
