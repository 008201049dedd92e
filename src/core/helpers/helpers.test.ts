/*
 * Checks small helpers, mostly with tables of input and expected result. Plain values are enough
 * for many of them. Helpers that depend on the platform, the installed version or the settings get
 * a started device or app, which the test stops again at its end. Replaced globals and the time
 * zone are put back by `onTestFinished`, so that a failed expectation can't leak them into later
 * tests.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { startApp } from '~tests/app';
import { startDevice } from '~tests/device';
import { getWosaData, getWosaGroupIds, normalizeWosaData } from './assignments';
import { getErrorDescriptionByJson, isAuthenticationError } from './errors';
import { getExtension, getFullBase64, stripBase64 } from './files';
import { flattenedData, sliceIntoChunks } from './lists';
import { getAddress, getMapLink } from './maps';
import { checkIfReadingValid, generateMask, isFloat, truncateLeadingZeros } from './numbers';
import { isEntryDisabled } from './records';
import { addNewRef, getRef, removeOldRef } from './refs';
import { splitTimeConfirmationRanges } from './times';
import { checkVersion, compareVersions } from './versions';

const of = (id: string, value = '') => ({ WorkOrderSchedulingAssignmentId: id, value });
const part = (id: string, GroupId?: string, IsSplit = true) => ({ ...of(id), GroupId, IsSplit });

describe('data of assignments', () => {
  // A group needs both a `GroupId` and `IsSplit`. "c" lacks the split and "d" the group, so both
  // stand alone.
  const assignments = { a: part('a', 'g'), b: part('b', 'g'), c: part('c', 'g2', false), d: part('d') };

  // An id that isn't among the assignments is still answered as its own group. Only an empty id
  // gives an empty list.
  it.each([
    ['a', ['a', 'b']],
    ['c', ['c']],
    ['d', ['d']],
    ['unknown', ['unknown']],
    ['', []],
  ])('the group of "%s"', (id, group) => expect(getWosaGroupIds(assignments, id)).toEqual(group));

  const nested = { a: { 1: of('a') }, b: { 2: of('b') }, c: { 3: of('c') } };
  // If an outer key is one of the ids, the data counts as kept by assignment. Otherwise the values
  // themselves are taken for records and filtered by their assignment id. For "x" these values are
  // the inner maps, which have no such id, so nothing is found.
  it.each([
    ['kept by assignment', nested, ['a', 'b'], [of('a'), of('b')]],
    ['kept by key', { 1: of('a'), 3: of('c') }, ['a', 'b'], [of('a')]],
    ['of an assignment without any', nested, ['x'], []],
  ])('records %s', (_, data, ids, records) =>
    expect(getWosaData<ReturnType<typeof of>>(data, ids)).toEqual(records),
  );

  it('adds new records to those held', () => {
    const held = { a: { 1: of('a', 'old'), 2: of('a') }, c: { 3: of('c') } };
    // Record 1 replaces the held one, while the held record 2 stays. Record 4 belongs to an
    // assignment that isn't listed, so it is dropped. "b" gets an empty entry although nothing was
    // read for it, and "c" is kept untouched.
    const read = { 1: of('a', 'new'), 4: of('other') };
    expect(normalizeWosaData(held, read, ['a', 'b'])).toEqual({
      a: { 1: of('a', 'new'), 2: of('a') },
      b: {},
      c: { 3: of('c') },
    });
  });
});

// The actual values are computed while this table is built, before its tests run. So an exception
// in one of these calls fails the whole file instead of one case.
it.each<[string, unknown, unknown]>([
  ['a limit of 0 turns the check off', checkIfReadingValid(99, { LowerLimit: 0, UpperLimit: 10 }), true],
  ['a reading above its limit', checkIfReadingValid(11, { LowerLimit: 5, UpperLimit: 10 }), false],
  ['a reading at its limit', checkIfReadingValid(10, { LowerLimit: 5, UpperLimit: 10 }), true],
  ['a mask without decimals', generateMask(3, 0), 'XXX'],
  ['a mask with decimals', generateMask(3, 2), 'XXX,XX'],
  [
    'leading zeros',
    ['00120', '1.50', '12A', ''].map(text => truncateLeadingZeros(text)),
    ['120', '1.5', '12A', '0'],
  ],
  ['the whole number', truncateLeadingZeros('007.9 l', true), 7],
  ['fractions', [1.5, 1, '1.5', Number.NaN].map(isFloat), [true, false, false, false]],
  ['chunks', sliceIntoChunks([1, 2, 3, 4, 5], 2), [[1, 2], [3, 4], [5]]],
  ['leaves', flattenedData({ a: { x: { id: '1' }, y: { z: { id: '2' } } } }), [{ id: '1' }, { id: '2' }]],
  [
    'extensions',
    ['application/pdf', 'image/jpeg', 'text/plain'].map(getExtension),
    ['pdf', 'jpeg', 'unknown'],
  ],
  [
    'a data URL',
    [getFullBase64('QQ==', 'image/png'), stripBase64('data:image/png;base64,QQ==')],
    ['data:image/png;base64,QQ==', 'QQ=='],
  ],
  ['a data URL as it is', getFullBase64('data:x', 'image/png'), 'data:x'],
  ['an address', getAddress({ Street: 'Main Street', City: 'Springfield' }), 'Main Street, Springfield,'],
  [
    'versions',
    [compareVersions('3.15.0', '3.14.17') > 0, compareVersions('1.3.10', '2.0.0') < 0],
    [true, true],
  ],
])('%s', (_, actual, expected) => expect(actual).toEqual(expected));

it('finds the last mounted component that is still there', () => {
  const [first, second] = [{ name: 'first' }, { name: 'second' }];
  const refs = addNewRef(addNewRef([], first), second);
  expect(getRef(refs)).toBe(second);
  // An entry whose `current` is null is passed over, and the one before it is found.
  expect(getRef([...refs.slice(0, 1), { current: null }])).toBe(first);
  expect(getRef(removeOldRef(removeOldRef(refs, second), first))).toBeNull();
});

/**
 * A date and time without a zone is read as local time. So the midnights in these cases are those
 * of whatever zone the tests run in.
 */
const time = (text: string) => new Date(text).getTime();

// The edges are listed flat, as start and end of one range after the other. A range that is cut
// ends a millisecond before midnight, and an end exactly at midnight adds no empty second range.
// The forgotten timer is cut off 24 hours after its start: from 22:00 on May 1 to 22:00 on May 2,
// although it ran until May 4.
it.each([
  ['one day', '2024-05-01T08:00', '2024-05-01T17:00', ['2024-05-01T08:00', '2024-05-01T17:00']],
  [
    'one midnight',
    '2024-05-01T22:00',
    '2024-05-02T01:00',
    ['2024-05-01T22:00', '2024-05-01T23:59:59.999', '2024-05-02T00:00', '2024-05-02T01:00'],
  ],
  [
    'a forgotten timer',
    '2024-05-01T22:00',
    '2024-05-04T01:00',
    ['2024-05-01T22:00', '2024-05-01T23:59:59.999', '2024-05-02T00:00', '2024-05-02T22:00'],
  ],
  [
    'an end at midnight',
    '2024-05-01T22:00',
    '2024-05-02T00:00',
    ['2024-05-01T22:00', '2024-05-01T23:59:59.999'],
  ],
])('cuts a range at midnight: %s', (_, start, end, edges) => {
  const ranges = splitTimeConfirmationRanges(time(start), time(end));
  expect(ranges.flatMap(range => [range.start, range.end])).toEqual(edges.map(time));
});

// In these nights the hour from 23:00 to midnight comes twice. From 22:00 to midnight it therefore
// takes 180 minutes instead of 120, and of the four hours only 60 minutes fall on the next day.
it.each([
  ['Africa/Cairo', '2026-10-29'],
  ['America/Santiago', '2026-04-04'],
  ['Asia/Beirut', '2026-10-24'],
])('cuts a night at midnight in %s, where the clocks then go back', (TZ, day) => {
  vi.stubEnv('TZ', TZ);
  onTestFinished(() => void vi.unstubAllEnvs());
  // This must come after the zone is set, since `time` reads the text in the current zone.
  const start = time(`${day}T22:00`);
  // Rounding up makes good the millisecond that is missing before midnight.
  const minutes = splitTimeConfirmationRanges(start, start + 4 * 3_600_000).map(({ start, end }) =>
    Math.ceil((end - start) / 60_000),
  );
  expect(minutes).toEqual([180, 60]);
});

describe('links to maps', () => {
  const address = { Street: 'Bolt & Nut #1', HouseNumber: '5', City: 'Ulm' };
  // With a position, the address is only a label and leaves out the house number. Without one, the
  // address itself is searched, with the house number. Its "&" and "#" must be escaped, or they
  // would end the query early.
  it.each([
    ['ios', 'maps:0,0?q=Bolt+%26+Nut+%231%2C+Ulm@48.4,10', 'maps:0,0?q=Bolt+%26+Nut+%231+5%2C+Ulm%2C'],
    [
      'android',
      'geo:0,0?q=48.4,10(Bolt%20%26%20Nut%20%231%2C%20Ulm)',
      'geo:0,0?q=Bolt%20%26%20Nut%20%231%205%2C%20Ulm%2C',
    ],
    [
      'windows',
      expect.stringMatching(/maps\/search\/\?api=1&query=48.4,10$/),
      expect.stringMatching(/query=Bolt%20%26%20/),
    ],
  ] as const)('on %s', async (platform, withPosition, withoutPosition) => {
    const device = await startDevice({ platform });
    expect(getMapLink({ latitude: 48.4, longitude: 10 }, address)).toEqual(withPosition);
    // Empty or undefined coordinates, and also 0 and 0, count as no position.
    expect(getMapLink({ latitude: '', longitude: undefined }, address)).toEqual(withoutPosition);
    expect(getMapLink({ latitude: 0, longitude: 0 }, address)).toEqual(withoutPosition);
    await device.stop();
  });

  // The platform alone can't choose the map link here, as it is "android" in all these browsers.
  // The iPad and the Mac even send the same system text, and only the support for
  // `-webkit-touch-callout` tells them apart.
  it.each([
    ['an iPhone', 'maps:', 'iPhone; CPU iPhone OS 17_4 like Mac OS X', true],
    ['an iPad that calls itself a Mac', 'maps:', 'Macintosh; Intel Mac OS X 10_15_7', true],
    ['a Mac', 'https:', 'Macintosh; Intel Mac OS X 10_15_7', false],
    ['a tablet with Windows', 'https:', 'Windows NT 10.0; Win64; x64', false],
    ['a Chromebook', 'https:', 'X11; CrOS x86_64 14541.0.0', false],
    ['a phone with Android', 'geo:', 'Linux; Android 10; K', false],
    ['a phone with Android, in Firefox', 'geo:', 'Android 14; Mobile; rv:125.0', false],
  ])('in the browser of %s, whose platform is "android"', async (_, scheme, system, knowsCallout) => {
    const device = await startDevice({ platform: 'android' });
    onTestFinished(() => void vi.unstubAllGlobals());
    vi.stubGlobal('navigator', { userAgent: `Mozilla/5.0 (${system})` });
    vi.stubGlobal('CSS', {
      supports: (style: string) => knowsCallout && style === '-webkit-touch-callout',
    });
    expect(new URL(getMapLink({}, address)).protocol).toBe(scheme);
    await device.stop();
  });

  it('without the half of a sign at which an address was cut', async () => {
    const device = await startDevice({ platform: 'windows' });
    // The emoji consists of two UTF-16 units, and `slice` leaves only the first.
    // `encodeURIComponent` throws on such a half, so it has to be gone from the link, while the
    // space before it stays.
    const cut = { Street: 'Bolt & Nut 🔩'.slice(0, -1) };
    expect(getMapLink({}, cut)).toMatch(/query=Bolt%20%26%20Nut%20%2C$/);
    await device.stop();
  });
});

describe('in the app', () => {
  // A code other than 0 wins over the message. The text "0" must count as 0 too, or its message
  // would be lost. Without code and message the result is -1. An `Error` isn't JSON, so it gives
  // -2 and its own message isn't shown.
  it.each([
    ['{"ErrorCode":455}', '[455] Could not communicate with the cloud.'],
    ['{"ErrorCode":999,"ErrorMessage":"Oh."}', '[999] An unknown error occured.'],
    ['{"ErrorCode":"455"}', '[455] Could not communicate with the cloud.'],
    ['{"ErrorCode":0,"ErrorMessage":"Oh."}', 'Oh.'],
    ['{"ErrorCode":"0","ErrorMessage":"Oh."}', 'Oh.'],
    ['{}', '[-1] An unknown error occured.'],
    [new Error('Oh.'), '[-2] An unknown error occured.'],
  ])('explains the failure %s', (failure, text) => expect(getErrorDescriptionByJson(failure)).toBe(text));

  // In a message, 401 counts only as a whole number right after words such as "HTTP" or "status
  // code". "Unauthorized" counts only with its capital letter, so a refusal to close one order
  // doesn't pass for a lost session.
  it.each([
    ['{"ErrorCode":401}', true],
    ['{"ErrorCode":"401"}', true],
    ['{"ErrorCode":455,"ErrorMessage":"The server answered HTTP 401."}', true],
    ['401 Unauthorized', true],
    ['{"ErrorCode":455,"ErrorMessage":"Order 4013 at 10:40:401, part 401"}', false],
    ['{"ErrorCode":0,"ErrorMessage":"You are unauthorized to close order 401."}', false],
  ])('takes %s for a refused session: %s', (failure, isRefused) =>
    expect(isAuthenticationError(failure)).toBe(isRefused),
  );

  it('compares versions with the installed host', async () => {
    const device = await startDevice({ device: { version: '1.10.2' } });
    // The given version stands on the left: 1.4.0 is less than the installed 1.10.2. Compared as
    // texts, it would be the greater one.
    expect(['>', '>=', '<', '<=', '!=', '=='].filter(operator => checkVersion('1.4.0', operator))).toEqual([
      '<',
      '<=',
      '!=',
    ]);
    await device.stop();
  });

  it.each([
    ['sent', isEntryDisabled({ CloudStatusControl: { SentToBackend: 'X' } }, 'Comment'), true],
    ['in a locked form', isEntryDisabled({}, 'Comment', true), true],
    ['made on the device', isEntryDisabled({ ChangeControl: { Source: 'MOB' } }), false],
  ])('a record %s is locked: %s', (_, isLocked, expected) => expect(isLocked).toBe(expected));

  it('locks records of the cloud in pools that are sent at once', async () => {
    const app = await startApp();
    // The trigger is set for `Comment` alone, so the same record is locked as a `Comment` but not
    // as a `Ticket`.
    app.store.dispatch.integrationSettings.dev_set({ Comment: { Trigger: 'IMMEDIATE' } });
    const record = { ChangeControl: { Source: 'CLO' } };
    expect([isEntryDisabled(record, 'Comment'), isEntryDisabled(record, 'Ticket')]).toEqual([true, false]);
    await app.stop();
  });
});
