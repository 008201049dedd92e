/*
 * Tests the texts and the language from lookup to restart, on a simulated device without a user.
 * Before each test the modules are loaded afresh, and the remembered language is awaited. Texts of
 * the back end come in through `getLocaleOverrides` and are laid over the catalogue. What the
 * device has stored outlives a new start, while everything in the modules' memory is lost, and
 * several tests rely on this difference.
 */
import dayjs from 'dayjs';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { startDevice, type TestDevice } from '~tests/device';
import { translationCatalogue } from './catalogues';

/** A language that the app doesn't have. Only the back end can have texts in it. */
const LATIN = 'LA';

let device: TestDevice;
/**
 * Holds the modules of the latest start. A function taken from it earlier still belongs to the
 * modules of its own start.
 */
let i18n: typeof import('.');

/** Loads the texts as at the start of the app, and waits until the remembered language is set. */
async function start() {
  // Without this the import would answer the modules already loaded, with their language and texts
  // still in memory.
  vi.resetModules();
  i18n = await import('.');
  i18n.restoreTexts();
  const { isLanguageChosen } = await import('./language');
  await expect.poll(isLanguageChosen).toBe(true);
}

beforeEach(async () => {
  device = await startDevice({ user: null });
  await start();
});
afterEach(() => device.stop());

const fetchTexts = (...overrides: unknown[]) => i18n.getLocaleOverrides(async () => overrides);
const resources = (Language: string, Namespace: string, Resources: object) => ({
  Language,
  Namespace,
  Resources,
});

describe('looking up a text', () => {
  // The rows cover the edge cases of a lookup. A value is inserted literally, even with `$&` or
  // `{{id}}` in it, and a missing value leaves nothing. An unknown key is answered without its
  // namespace, and so is `constructor`, which plain objects inherit.
  test.each([
    ['commons:hrs', { h: 2, min: 5 }, '2h 5min'],
    ['commons:productId', { id: '<b>$&{{id}}' }, 'M.-ID <b>$&{{id}}'],
    ['commons:productId', {}, 'M.-ID '],
    ['cards:assets.technicalObjects', { count: 1 }, '1 Technical Objects'],
    ['notifications:comments:deleted', {}, 'Comment deleted'],
    ['commons:User', {}, 'User'],
    ['screens:Ticket.comment', {}, 'Ticket.comment'],
    ['commons:constructor', {}, 'constructor'],
  ])('%s with %o', async (key, values, text) => {
    // Offers a plural form for the row with a count of 1, which still has to show the ordinary
    // text.
    await fetchTexts(resources('EN', 'cards', { 'assets.technicalObjects_one': 'an engine plural' }));
    expect(i18n.getGlobalT()(key as never, values)).toBe(text);
  });

  test('a prefix is added to keys without a namespace', () => {
    // "Items.Cause" is looked up as "screens:Ticket.fields.Items.Cause", while "commons:save" has
    // its own namespace and ignores the prefix.
    const t = i18n.getGlobalT('screens:Ticket.fields');
    expect([t('Items.Cause'), t('commons:save')]).toEqual(['Cause', 'Save']);
    // @ts-expect-error A wrong key fails the type check.
    expect(t('Items.Cuase')).toBe('Ticket.fields.Items.Cuase');
  });

  test('a single call can use another language and another fallback', async () => {
    // Each language gets just one text, so "no" is missing in `LATIN` and has to come from the
    // fallback: English by default, or "SV" if the call says so.
    await fetchTexts(
      resources(LATIN, 'commons', { save: 'Salva' }),
      resources('SV', 'commons', { no: 'Nej' }),
    );
    const t = i18n.getGlobalT();
    expect(t('commons:save', { lng: LATIN })).toBe('Salva');
    expect(t('commons:no', { lng: LATIN })).toBe('No');
    expect(t('commons:no', { lng: LATIN, fallbackLng: 'SV' })).toBe('Nej');
  });
});

describe('the language', () => {
  const march = () => dayjs('2024-03-06');

  test('changes texts, dates and weeks at once', async () => {
    // The language is in lower case here, and yet the text has to appear for "DE".
    await fetchTexts(resources('de', 'commons', { save: 'Sichern' }));
    // Taken while the language is English, and it goes on answering in English after the change
    // below.
    const inEnglish = i18n.getGlobalT();

    i18n.setLanguage('DE');
    expect(i18n.getGlobalT()('commons:save')).toBe('Sichern');
    expect(i18n.getGlobalT()('commons:no')).toBe('Nein');
    expect(inEnglish('commons:save')).toBe('Save');
    expect(march().format('dddd, D. MMMM')).toBe('Mittwoch, 6. März');
    expect(i18n.getDateLocale().months?.[2]).toBe('März');

    i18n.setLanguage();
    expect(march().format('dddd, D. MMMM')).toBe('Wednesday, 6. March');
    expect(march().startOf('week').format('dddd')).toBe('Monday');
  });

  test('is remembered, even if it has no texts', async () => {
    expect(i18n.getLanguage()).toBe('EN');
    // There are neither texts nor date names for this language, so both come out in English,
    // although the language itself is kept.
    i18n.setLanguage(LATIN);
    await device.restart();
    await start();
    expect(i18n.getLanguage()).toBe(LATIN);
    expect(i18n.getGlobalT()('commons:save')).toBe('Save');
    expect(march().format('MMMM')).toBe('March');
  });

  test("of the user isn't replaced by the remembered one if that is read later", async () => {
    // Imports only the parts, so that the test decides when the remembered language is read.
    vi.resetModules();
    const { getLanguage, restoreLanguage, setLanguage } = await import('./language');
    const { getGlobalT } = await import('./texts');
    const madeAtLoad = getGlobalT();
    const restored = restoreLanguage();
    // Comes while the read is still under way. Its result must not overwrite this choice.
    setLanguage('DE');
    await restored;
    expect(getLanguage()).toBe('DE');

    // There was no reset since the imports above, so this shares their modules. `madeAtLoad` was
    // created before a language was set and must still find the German text that arrives now.
    i18n = await import('.');
    await fetchTexts(resources('DE', 'commons', { save: 'Sichern' }));
    expect(madeAtLoad('commons:save')).toBe('Sichern');
  });
});

describe('texts of the back end', () => {
  test('appear at once and after a restart without a connection, and replace only their own keys', async () => {
    // The second answer below doesn't mention this language, and its text has to survive that.
    await fetchTexts(resources(LATIN, 'commons', { save: 'Salva' }));
    // "screensOrders" addresses the screen `Orders` within the namespace `screens`, so its
    // "navHeader" appears as "screens:Orders.navHeader".
    await fetchTexts(
      resources('en', 'screensOrders', { navHeader: 'My day' }),
      resources('EN', 'commons', { 'forms.typeError.required': 'Please fill in' }),
    );
    const texts = () =>
      ['screens:Orders.navHeader', 'screens:Orders.empty', 'commons:forms.typeError.required'].map(key =>
        i18n.getGlobalT()(key as never),
      );
    const expected = ['My day', 'There are no assigned Work Orders', 'Please fill in'];
    expect(texts()).toEqual(expected);
    expect(i18n.getLanguages()).toEqual([...Object.keys(translationCatalogue), LATIN]);

    // Without a connection, the texts after the restart can only come from the device.
    device.goOffline();
    await device.restart();
    await start();
    // `start` waits for the language only, so the stored texts may arrive a little later.
    await expect.poll(texts).toEqual(expected);
    // The next user's language may be another one.
    expect(i18n.getGlobalT()('commons:save', { lng: LATIN })).toBe('Salva');
  });

  test('fill the gaps of a language, which show English texts', async () => {
    i18n.setLanguage('DE');
    // Looks the text up anew each time, first in the catalogue's English and then with the fetched
    // text.
    const gap = () => i18n.getGlobalT()('screens:Assets.Asset.Address');
    expect(gap()).toBe('Address');
    await fetchTexts(resources('DE', 'screensAssets', { 'Asset.Address': 'Anschrift' }));
    expect(gap()).toBe('Anschrift');
  });

  test("can't change anything but texts", async () => {
    // `JSON.parse` makes "__proto__" an ordinary key of the object, whereas an object literal
    // would set the prototype with it.
    const hostile = JSON.parse(
      '{"__proto__": "x", "__proto__.polluted": "x", "constructor.prototype.polluted": "x"}',
    );
    // A text can't replace the group `forms`, and neither an object nor a number can replace a
    // text. The valid "yes" in the same list is still applied.
    await fetchTexts(
      resources('EN', 'commons', { ...hostile, forms: 'x', save: { now: 'x' }, no: 1, yes: 'Yep' }),
      resources('EN', '__proto__', { polluted: 'x' }),
    );
    const t = i18n.getGlobalT();
    expect(({} as Record<string, unknown>).polluted).toBeUndefined();
    expect(
      ['commons:forms.typeError.required', 'commons:save', 'commons:no', 'commons:yes'].map(key =>
        t(key as never),
      ),
    ).toEqual(['This field is required', 'Save', 'No', 'Yep']);
  });

  test('are kept if the back end fails or answers no list', async () => {
    await fetchTexts(resources('EN', 'commons', { save: 'Keep' }));
    await i18n.getLocaleOverrides(async () => ({}));
    await i18n.getLocaleOverrides(() => Promise.reject(new Error('refused')));
    // Only the rejected request is logged. The answer that is no list passes without an error.
    expect(device.errors).toEqual([expect.stringContaining('getLocaleOverrides error >> Error: refused')]);
    // New modules have to find the text on the device, which shows that neither bad answer has
    // removed it there.
    await start();
    await expect.poll(() => i18n.getGlobalT()('commons:save')).toBe('Keep');
  });
});
