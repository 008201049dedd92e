/*
 * Makes real PDF files through the store and reads their texts back, to check that page breaks
 * neither lose, repeat nor tear anything. One app serves all tests, and readReport is their common
 * path: it sets recipients and language, generates the file and returns its texts by page. The
 * tests change the shared store, the second its comments and the last its settings, so their order
 * matters.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { setSelection } from '~/models/orders/selection';
import { ActivityTypes, EReport, TimeConfirmationStatus } from '~/schema';
import { startWithOrder } from '~tests/order';
import { readPdf } from '~tests/readPdf';

/**
 * These 175 characters contain no blank, so the text can't be wrapped between words and has to be
 * broken within the link.
 */
const link = `https://pump.example/${'0123456789'.repeat(15)}/end`;
const onOrder = { ObjectId: 'pump', ObjectType: 'WorkOrder', WorkOrderSchedulingAssignmentId: 'pump-ada' };
/**
 * Eight o'clock today in local time, as milliseconds. The records add one minute each, so number
 * 07 starts at 08:07, and 60 of them stay within the hour.
 */
const begin = new Date().setHours(8, 0, 0, 0);
/**
 * Two digits each, from 00 to 59, so that a search for First01 can't hit another number.
 */
const numbers = Array.from({ length: 60 }, (_, index) => String(index).padStart(2, '0'));
/** Two lines. */
const noteOf = (number: string) => `First${number} ${'and the oil and the filter '.repeat(5)}Last${number}`;

const time = {
  ...onOrder,
  UserId: 'ada@example.com',
  ToolId: '',
  ActivityType: ActivityTypes.WORK,
  Duration: '1',
  Unit: 'MIN',
  EndDate: new Date().setHours(20, 0, 0, 0),
};
/**
 * The position in this list becomes the OrderPosition of the section. Emails must stay first,
 * because the tests move all other sections by adding recipients.
 */
const sections = [
  'Emails',
  'TimeConfirmation',
  'Details',
  'Product',
  'MeasuringDocument',
  'FollowUpTask',
  'Footer',
];

let app: Awaited<ReturnType<typeof startWithOrder>>;
beforeAll(async () => {
  // The link stands in four records: a time, a comment, a follow-up task and the title of a part.
  // The time called "wrong" starts together with number 00, so only its status can keep it out of
  // the report.
  app = await startWithOrder({
    WorkOrderSettings: [
      {
        WorkOrderSettingsId: 'others',
        Organizations: ['north'],
        Asset: { IsVisible: true },
        ServiceReport: { IsVisible: true },
      },
    ],
    WorkOrder: [{ OrderId: 'pump', OrderTypeId: 'REPAIR', OrganizationId: 'north', AssetId: 'motor' }],
    MeasuringDefinition: [
      {
        MeasuringDefinitionId: 'NOISE',
        ObjectId: 'motor',
        Description: 'Noise',
        CatalogId: 'STATE',
        CodeGroupId: 'NOISE',
      },
    ],
    Catalog: [
      {
        CatalogId: 'STATE',
        CodeGroups: [
          {
            CodeGroupId: 'NOISE',
            Codes: [
              {
                CodeId: 'C2',
                Descriptions: [
                  { Language: 'EN', Text: 'Loud' },
                  { Language: 'DE', Text: 'Laut' },
                ],
              },
            ],
          },
        ],
      },
    ],
    MeasuringDocument: [
      { MeasuringDocumentId: 'noise', MeasuringDefinitionId: 'NOISE', CapturedValue: 'C2', ...onOrder },
    ],
    TimeConfirmation: [
      ...numbers.map((number, index) => ({
        ...time,
        TimeConfirmationId: number,
        StartDate: begin + index * 60_000,
        Text: noteOf(number),
      })),
      {
        ...time,
        TimeConfirmationId: 'wrong',
        StartDate: begin,
        Text: 'Cancelled',
        ChangeControl: { Status: TimeConfirmationStatus.CANCELED },
      },
      { ...time, TimeConfirmationId: 'link', StartDate: begin - 60_000, Text: link },
    ],
    Comment: [{ CommentId: 'link', Text: link, ...onOrder }],
    FollowUpTask: [{ FollowUpTaskId: 'link', Text: link, ...onOrder }],
    ProductConfirmation: [
      { ProductConfirmationId: 'link', ProductId: 'seal', Title: link, Quantity: '1.5', ...onOrder },
    ],
    ServiceReportSettings: [
      {
        ServiceReportSettingsId: 'DEFAULT',
        Sections: Object.fromEntries(
          sections.map((name, OrderPosition) => [name, { IsVisible: true, OrderPosition }]),
        ),
      },
    ],
  });
  setSelection('pump-ada');
  await app.store.dispatch.orders.loadOpen();
});
afterAll(() => app.stop());

/** Creates the report with this number of recipients, and reads it. */
async function readReport(recipients: number) {
  const { signature } = app.store.dispatch;
  signature.setCcEmails(Array.from({ length: recipients }, (_, index) => `${index}@pump.example`));
  signature.setLanguage('DE');
  await signature.generateServiceReport({ reportType: EReport.SERVICE_REPORT });
  // The contents hold one string for each page, so a pattern that matches there proves that its
  // text stands on a single page.
  const { text, pages } = await readPdf(app.store.getState().signature.serviceReportBase64);
  // Each page ends with its header.
  return { text, pages, contents: pages.map(texts => texts.map(({ text }) => text).join(' ')) };
}

/** The recipients come first, so each of them moves everything else down by a line. */
test.each([0, 36, 44, 48])(
  'below %i recipients, everything stands once, and whole, on a page',
  async recipients => {
    const { text, pages, contents } = await readReport(recipients);
    // With three pages these are 1/3, 2/3 and 3/3, each expected as the last text of its page.
    const numbered = pages.map((_, index) => `${index + 1}/${pages.length}`);
    expect(pages.map(texts => texts.at(-1)?.text)).toEqual(numbered);
    for (const { left, right } of pages.flat()) {
      expect(left).toBeGreaterThan(20);
      expect(right).toBeLessThan(575);
    }
    // A broken link may be read back with blanks between its pieces, so all blanks go first. Four
    // whole links split the text into five parts.
    expect(text.replaceAll(' ', '').split(link)).toHaveLength(5);
    expect(text).toContain('Noise Laut');
    // The app is English, the report German.
    expect(text).toMatch(/ 1,5 /);
    expect(text).not.toContain('Cancelled');
    expect(text).toContain('Kommentar: First00');
    for (const number of numbers) {
      // A row torn between two pages matches on neither, and one repeated on another page is
      // counted twice. Both fail the expected count of one.
      const row = new RegExp(`08:${number} .*First${number} .*Last${number}\\b`, 'g');
      expect(contents.flatMap(content => content.match(row) ?? [])).toHaveLength(1);
    }
    // The titles of a section and of its columns are followed by a row.
    for (const content of contents)
      expect(content).not.toMatch(/(Dauer|Einheit|Grenze|Kommentar|Aufträge) Kunden/);
  },
);

test.each([0, 20, 44])(
  'below %i recipients, a comment longer than a page stands below its title',
  async recipients => {
    // Each word is different, so a lost or repeated one can be named.
    const words = Array.from({ length: 900 }, (_, index) => `word${index}`);
    const texts = [words.join(' '), ...numbers.map(noteOf)];
    const comments = texts.map((Text, index) => [index, { CommentId: String(index), Text, ...onOrder }]);
    app.store.dispatch.comments.setComments({ pump: Object.fromEntries(comments) });
    const { contents } = await readReport(recipients);
    // The blank after the word keeps word1 from being found in word10.
    for (const word of words) expect(contents.filter(text => text.includes(`${word} `))).toHaveLength(1);
    for (const content of contents) expect(content).not.toMatch(/Aufträge Kunden/);
    // The rows of times carry the same notes, so a note may be found on several pages. At least
    // one page must have it from start to end.
    for (const number of numbers)
      expect(contents.filter(text => new RegExp(`First${number} .*Last${number}`).test(text))).not.toEqual(
        [],
      );
  },
);

test('a report that just fits its page has no empty one after it', async () => {
  // With only these two sections, the number of recipients alone decides where the content ends.
  const Sections = { Emails: { IsVisible: true }, Footer: { IsVisible: true } };
  app.store.dispatch.serviceReportSettings.setServiceReportSettings({ DEFAULT: { Sections } });
  // Ten reports, from 44 to 53 recipients, move the end of the content line by line across the end
  // of the page. An empty page would lack the title of the recipients.
  for (let recipients = 44; recipients < 54; recipients++)
    for (const content of (await readReport(recipients)).contents) expect(content).toContain('E-Mails');
});
