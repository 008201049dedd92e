/*
 * Tests the report model on a simulated device and cloud, from the records of an order to the text
 * read back from the PDF. Each test calls start, which loads the shared records and opens the
 * order with an issuer and copy recipients, then changes the store or the cloud and looks at the
 * result. The running app and the collected alerts are shared variables that start replaces, so
 * the tests can't run side by side.
 */
import { afterEach, expect, test } from 'vitest';
import { Api } from '~/core/api';
import { dateTime } from '~/core/dateTime';
import { registerDialogs } from '~/core/dialogs';
import { ESync } from '~/core/sync';
import { setSelection } from '~/models/orders/selection';
import { ActivityTypes, EReport } from '~/schema';
import type { Records } from '~host/cloud';
import { startWithOrder } from '~tests/order';
import { readPdf } from '~tests/readPdf';
import { getReportData } from './reportData';

/**
 * One day before the run, so a record with this time belongs in the whole report but not in the
 * daily one.
 */
const yesterday = dateTime().subtract(1, 'day').valueOf();
const onOrder = {
  ObjectId: 'pump',
  ObjectType: 'WorkOrder',
  OrganizationId: 'north',
  WorkOrderSchedulingAssignmentId: 'pump-ada',
};
/**
 * Comments and product lines are dated by this stamp, whereas times have a StartDate. The default
 * is evaluated at each call.
 */
const stamp = (TimeStamp = Date.now()) => ({ ChangeControl: { UserId: 'ada@example.com', TimeStamp } });
/**
 * Positions need not be unique: times and products both have 1 below, and the expected text has
 * the times first.
 */
const shown = (OrderPosition: number) => ({ IsVisible: true, OrderPosition });

/**
 * The records hold the awkward cases: an internal comment, braces and accented letters in a text,
 * a stay without a duration, a product id with leading zeros, and a return. Taking 0.1 from 0.3
 * gives 0.19999999999999998 in floating point, yet the report has to say 0.2.
 */
const records: Records = {
  WorkOrderSettings: [
    { WorkOrderSettingsId: 'others', Organizations: ['north'], DailyServiceReport: { IsVisible: true } },
  ],
  Organization: [{ OrganizationId: 'north', Name: 'North', Address: { City: 'Kiel' } }],
  User: [{ Email: 'bob@example.com', FirstName: 'Bob', LastName: 'Lund' }],
  Comment: [
    { CommentId: 'new', Text: 'Sealed it. Żółć äß {{x}}', ...onOrder, ...stamp() },
    { CommentId: 'old', Text: 'Opened it.', ...onOrder, ...stamp(yesterday) },
    { CommentId: 'secret', Text: 'Grumpy customer', CommentType: 'INTERNAL', ...onOrder, ...stamp() },
  ],
  TimeConfirmation: [
    {
      TimeConfirmationId: 'km',
      ActivityType: ActivityTypes.DRIVEN_TO,
      Duration: '12.5',
      Unit: 'KM',
      StartDate: Date.now(),
    },
    {
      TimeConfirmationId: 'work',
      ActivityType: ActivityTypes.WORK,
      Duration: '1.5',
      Unit: 'H',
      StartDate: Date.now(),
    },
    { TimeConfirmationId: 'yesterday', ActivityType: ActivityTypes.OVER_NIGHT, StartDate: yesterday },
    {
      TimeConfirmationId: 'detour',
      ActivityType: 'DETOUR',
      Duration: '0.75',
      Unit: 'KM',
      StartDate: yesterday,
    },
  ].map(time => ({ ...time, UserId: 'bob@example.com', ToolId: '', ...onOrder })),
  ProductConfirmation: [
    { ProductConfirmationId: 'taken', Quantity: '0.3', ...stamp() },
    { ProductConfirmationId: 'returned', Quantity: '0.1', Type: 'RETURN', ...stamp() },
    { ProductConfirmationId: 'before', Quantity: '2', ...stamp(yesterday) },
  ].map(line => ({ ...line, ...onOrder, ProductId: '007', Title: 'Tape', Unit: 'm', Status: 'PENDING' })),
  ServiceReportSettings: [
    {
      ServiceReportSettingsId: 'NORTH',
      Organizations: ['north'],
      Sections: {
        TimeConfirmation: shown(1),
        Emails: shown(3),
        Product: shown(1),
        Details: shown(2),
        Footer: shown(0),
      },
      MessageSubject: { Descriptions: [{ Language: 'EN', Text: 'Your report' }] },
    },
  ],
};

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

let alerts: string[];
async function start() {
  app = await startWithOrder(records);
  alerts = [];
  // Collects the texts of alerts instead of showing them, so that a test can compare them.
  registerDialogs({ showAlert: (_, text) => void alerts.push(text) });
  await open();
}

/**
 * Stands apart from start because tests call it again after a sync or a restart, when the order
 * has to be loaded anew.
 */
async function open() {
  const { orders, signature } = app.store.dispatch;
  setSelection('pump-ada');
  await orders.loadOpen();
  signature.setOrganization('north');
  // The braces look like a placeholder in a template, and have to be printed unchanged.
  signature.setCcEmails(['a@b.example', '{{b@b.example']);
}

test('a report has the sections of its settings, and a daily one only what was done today', async () => {
  await start();
  const { signature } = app.store.dispatch;
  // The generated file is not returned but put into the store, so it is read from there after the
  // wait.
  const read = async (reportType: EReport) => {
    await signature.generateServiceReport({ reportType });
    return (await readPdf(app.store.getState().signature.serviceReportBase64)).text;
  };
  const daily = await read(EReport.DAILY);
  // Only today's entries count: 1.5 hours become 1h 30min, and 0.3 m of tape less the returned 0.1
  // m leaves 0.2 m. The anchors tie the times to the beginning and the page number to the end.
  expect(daily).toMatch(
    /^Time Confirmations .* 1h 30min .*Driven Kilometers 12.5 km .*7 Tape 0.2 m Performed Work Order Sealed it. Żółć äß \{\{x\}\} E-Mails Send To: ada@example.com CC a@b.example, \{\{b@b.example Customer report North - Kiel 1\/1$/,
  );
  // Yesterday's entries are now included, so the tape adds up to 0.2 + 2 = 2.2 m, and the stay
  // without a duration counts as one day. The internal comment stays out here too.
  const whole = await read(EReport.SERVICE_REPORT);
  expect(whole).toContain('Sealed it. Żółć äß {{x}} Opened it.');
  expect(whole).toContain('Over night 1 day');
  expect(whole).toContain(' 0.75 ');
  expect(whole).toContain('7 Tape 2.2 m');
  expect(whole).not.toContain('Grumpy');
});

test('a time has a start and an end in the report only if these were entered', async () => {
  await start();
  const { dispatch, getState } = app.store;
  // Months count from 0, so this is 5 March at 12:05 local time, and the expected clock times
  // don't depend on the time zone.
  const moment = new Date(2026, 2, 5, 12, 5).getTime();
  const time = { ActivityType: 'OWN', Unit: 'MIN', Duration: '1', StartDate: moment, EndDate: moment };
  // All three start at the same moment. With an equal end, both clock times are expected. With 90
  // minutes and an end only 1 ms later, just the amount is, and the same goes for an overnight
  // entry, even though its start and end are equal.
  const times = {
    short: time,
    amount: { ...time, Duration: '90', EndDate: moment + 1 },
    allowance: { ...time, IsOverNight: true },
  };
  dispatch.timeConfirmations.setTimeConfirmations({ 'pump-ada': times });
  const rows = getReportData(getState(), EReport.SERVICE_REPORT).timeConfirmations;
  expect(rows.map(({ startTime, endTime, duration }) => [startTime, endTime, duration])).toEqual([
    ['12:05', '12:05', '0h 1min'],
    ['', '', '1h 30min'],
    ['', '', '0h 1min'],
  ]);
});

test("all words of a report are in its own language, also if that isn't the technician's", async () => {
  await start();
  const { cloud } = app.device;
  cloud.records.put('WorkOrder', { ...cloud.records.get('WorkOrder', 'pump'), AssetId: 'motor' });
  // The device gets both languages, so a text taken in the wrong one would show up.
  for (const [Language, Title, Text] of [
    ['EN', 'Motor of the lift', 'Sealing tape'],
    ['DE', 'Aufzugsmotor', 'Dichtband'],
  ]) {
    cloud.records.put('AssetTexts', { AssetTextId: `motor~${Language}`, AssetId: 'motor', Language, Title });
    cloud.records.put('ProductText', { ProductTextId: `7~${Language}`, ProductId: '7', Language, Text });
  }
  // The sync brings the new records to the device, and opening the order again loads them for the
  // report.
  await app.sync();
  await open();
  const { app: session, serviceReportSettings, signature } = app.store.dispatch;
  // This format writes the weekday as a word, so the dates depend on the language as well.
  session.setUser({ ...app.store.getState().app.user, Settings: { DateFormat: 'dddd' } });
  serviceReportSettings.setServiceReportSettings({
    NORTH: {
      Organizations: ['north'],
      Sections: { TimeConfirmation: shown(1), Product: shown(2), Asset: shown(3), Signature: shown(4) },
    },
  });
  signature.setLanguage('DE');
  await signature.generateServiceReport({ reportType: EReport.SERVICE_REPORT });
  const { text } = await readPdf(app.store.getState().signature.serviceReportBase64);
  const today = new Date().toLocaleDateString('de', { weekday: 'long' });
  // Splitting at a word that occurs three times gives four pieces, so three dates are expected in
  // German.
  expect(text.split(today)).toHaveLength(4);
  for (const words of ['1H 30Min', '7 Dichtband', 'Aufzugsmotor']) expect(text).toContain(words);
});

test('a signed report keeps the records that were seen before, until all signatures are cleared', async () => {
  await start();
  const { cloud } = app.device;
  const { address, serviceReportSettings, signature } = app.store.dispatch;
  const make = () => signature.generateServiceReport({ reportType: EReport.SERVICE_REPORT });
  const read = async () => (await readPdf(app.store.getState().signature.serviceReportBase64)).text;
  /** A colleague's time. */
  const bring = async (Duration: string) => {
    // The duration also serves as the id, so the calls with 8 and 9 bring two separate records.
    const time = { Duration, Unit: 'H', ActivityType: ActivityTypes.WORK, StartDate: Date.now(), ToolId: '' };
    cloud.records.put('TimeConfirmation', { TimeConfirmationId: Duration, ...time, ...onOrder });
    await app.sync();
    // Proves that the new time has reached the store. If it is missing from a file later, the
    // signature has kept it out, not a failed sync.
    const { timeConfirmations } = getReportData(app.store.getState(), EReport.SERVICE_REPORT);
    expect(timeConfirmations.map(({ duration }) => duration)).toContain(`${Duration}h 0min`);
  };
  cloud.records.put('WorkOrder', { ...cloud.records.get('WorkOrder', 'pump'), BusinessPartnerId: 'kim' });
  const Addresses = [{ AddressId: 'home', AddressType: 'DEFAULT' }];
  cloud.records.put('BusinessPartner', { BusinessPartnerId: 'kim', Addresses });
  await app.sync();

  // The technician signs while the first file is still being made.
  const first = make();
  signature.setTechnicianSignature('Ada');
  await bring('8');
  await first;
  // The customer signs before the technician's signature is cleared, so there is no moment without
  // a signature and the records stay as they were.
  signature.setCustomerSignature('Kim');
  signature.setTechnicianSignature('');
  // Recipients, addresses and settings are not held back by a signature: these changes have to
  // appear in the next file, while the 8 hours must not.
  signature.setCcEmails(['kim@c.example']);
  address.setAddress({ home: { City: 'Husum' } });
  const Sections = { BusinessPartner: shown(1), TimeConfirmation: shown(2), Emails: shown(3) };
  serviceReportSettings.setServiceReportSettings({ DEFAULT: { Sections } });
  await make();
  expect(await read()).toMatch(/Husum.* 1h 30min .*kim@c.example/);
  expect(await read()).not.toContain('8h');

  // The last signature stays when the name below it is corrected.
  signature.setSignatureContact('Kim Larsen');
  await make();
  expect(await read()).not.toContain('8h');
  // No signature is left now, so the next file takes the current records, including the 8 hours.
  signature.setCustomerSignature('');
  await make();
  expect(await read()).toContain(' 8h 0min ');
  // The technician signs while a newer file is being made, so only the last one can have been seen.
  await bring('9');
  const newer = make();
  signature.setTechnicianSignature('Ada');
  await newer;
  // The file that was in the making may contain the 9 hours. The one made after it has to return
  // to the records of the last finished file, which had the 8 hours.
  await make();
  expect(await read()).toContain(' 8h 0min ');
  expect(await read()).not.toContain('9h');
});

/**
 * Reads from the device's storage, not from the store. A missing table counts as empty.
 */
const stored = async () => ({
  files: [...((await Api.get('Attachment'))?.values() ?? [])],
  messages: [...((await Api.get('Message'))?.values() ?? [])],
});

/** Ends the order with a report, as the last screen of the wizard does. */
const send = () => {
  const { signature, status } = app.store.dispatch;
  return signature.submitServiceReport({
    emails: ['ada@example.com'],
    reportType: EReport.SERVICE_REPORT,
    // The records of the report arrive as more and go along with the status change, so that they
    // are written together.
    store: more => status.changeStatus({ id: 'pump-ada', status: 'FINISHED', more }),
  });
};

test('a report and its message are stored together with the new status, or not at all', async () => {
  await start();
  // The file is still being created.
  app.store.dispatch.signature.generateServiceReport({ reportType: EReport.SERVICE_REPORT });
  // Cuts the app off in the middle of sending, so that a partly written result would be found
  // after the restart.
  app.device.killAfter(3);
  await expect(send()).rejects.toThrow();
  await app.restart();
  await app.store.dispatch.app.syncAppData(ESync.FULL);
  // Neither a file, a message nor a status may remain, since any of them alone would leave the
  // order half finished.
  expect([await stored(), await Api.count('Status')]).toEqual([{ files: [], messages: [] }, 0]);

  // The restarted app has a new store, so the selection, the issuer and the copy recipients must
  // be set again.
  await open();
  await send();
  const { files, messages } = await stored();
  // The file itself is left out of the comparison. The addresses are joined with semicolons, the
  // user's own first and then the copies.
  expect(files.map(({ Data, ...file }) => file)).toMatchObject([
    { DocumentType: 'SERVICE_REPORT', Emails: 'ada@example.com;a@b.example;{{b@b.example' },
  ]);
  // The message refers to its file by the document id.
  expect(messages).toMatchObject([
    { ObjectId: files[0]?.DocumentId, Status: 'PENDING', Subject: 'Your report' },
  ]);
  // The stored file is a data URL, and only the part after the comma is base64. The text is from
  // yesterday's comment, so the whole report was sent.
  expect((await readPdf(files[0]?.Data?.split(',')[1])).text).toContain('Opened it.');
});

test('a failure is told once, and nothing is sent', async () => {
  await start();
  // Makes this call of the device fail until the set is cleared.
  app.device.broken.add('insertOrUpdateBusinessObject');
  await expect(send()).rejects.toThrow();
  // Comparing the whole list also proves that the failure was not reported a second time.
  expect(app.reports).toEqual([{ kind: 'error', text: 'screens:Error.description' }]);
  app.device.broken.clear();
  // The device works again, so the second failure comes from the missing issuer alone, and is told
  // by an alert.
  app.store.dispatch.signature.setOrganization('');
  await expect(send()).rejects.toThrow();
  expect(alerts).toEqual(['OrganizationId is missing, please select organization. OrganizationId: ()']);
  expect(await stored()).toEqual({ files: [], messages: [] });
});
