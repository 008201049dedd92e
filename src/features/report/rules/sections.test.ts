/*
 * Prints a report to a real PDF in six languages, reads it back and checks that the column widths
 * hold. Fixed values must come back in one piece, while free text may wrap, but only between
 * words. A wider label or a narrower column makes it fail.
 */
import { expect, test } from 'vitest';
import { makePdf } from '~/device/pdf/makePdf';
import { readPdf } from '~tests/readPdf';
import { toPdfDefinition } from './document';
import type { ReportData } from './reportData';
import { getServiceReport } from './sections';

/** May be broken between two words, like the activity of a time. */
const text = 'Dichtungssatz für die Umwälzpumpe im Heizungskeller';
const product = { productNumber: 'PUMP-4711-A', quantity: '1250.75', unit: 'Packung' };
const time = {
  initials: 'MW',
  taskId: '00100',
  date: '30. September 2026',
  startTime: '08:55 PM',
  endTime: '11:59 PM',
  duration: '23H 59Min',
};
const reading = { id: 'PUMP-PRESSURE', value: '1012.45 m³/h', limits: '900 - 1100' };
const task = { number: '12' };

/**
 * Descriptions, the type and the comments are added here, not in the rows above, since every value
 * of those rows has to stay on one line.
 */
const data = {
  productConfirmations: [{ ...product, description: text }],
  timeConfirmations: [{ ...time, type: 'Übernachtung am Einsatzort', comment: '' }],
  measuringDefinitions: [{ ...reading, description: text }],
  followUpTasks: [{ ...task, comment: text }],
} satisfies Partial<ReportData>;

const shown = { IsVisible: true };
const Sections = { Product: shown, TimeConfirmation: shown, MeasuringDocument: shown, FollowUpTask: shown };

test.each(['DE', 'EN', 'ES', 'FR', 'NL', 'PT'])(
  'no date, amount or word breaks in the columns of a report in %s',
  async language => {
    // The cast hides that `data` holds only what these four sections read. Another visible section
    // would need more, such as `contactDetails`.
    const content = getServiceReport(data as ReportData, { customer: '', technician: '' }, { Sections });
    const definition = toPdfDefinition({ content, data, language });
    const printed = await readPdf(await makePdf(definition));

    const pieces = printed.pages.flat().map(piece => piece.text);
    const values = [product, time, reading, task].flatMap(row => Object.values(row));
    expect(values.filter(value => !pieces.includes(value))).toEqual([]);
    // The labels have their language by now.
    const texts = [...JSON.stringify(definition.content).matchAll(/"text":"([^"]*)"/g)].map(
      ([, given]) => given,
    );
    // A word cut in two is printed as two parts, so it is missing from the printed words.
    const words = texts.join(' ').split(/\s+/);
    expect(words.filter(word => !printed.text.split(' ').includes(word))).toEqual([]);
  },
);
