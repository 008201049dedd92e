/*
 * Measures a long report twice, with the PDF generator alone and with makeReport, so that the two
 * can be compared. The setup runs once at the top level and is not part of either figure.
 */
import { bench, describe } from 'vitest';
import { makePdf } from '~/device/pdf/makePdf';
import { ActivityTypes, EReport } from '~/schema';
import { startWithOrder } from '~tests/order';
import { describeReport, makeReport } from './reportFile';

const HOUR = 60 * 60_000;
/**
 * The last of the 300 entries runs from hour 299 to hour 300 after this, so it ends now and none
 * lies in the future.
 */
const begin = Date.now() - 300 * HOUR;
const onOrder = { ObjectId: 'pump', ObjectType: 'WorkOrder', WorkOrderSchedulingAssignmentId: 'pump-ada' };

const { store } = await startWithOrder({
  WorkOrderSettings: [
    { WorkOrderSettingsId: 'others', Organizations: ['north'], ServiceReport: { IsVisible: true } },
  ],
  Organization: [{ OrganizationId: 'north', Name: 'North' }],
  ServiceReportSettings: [
    {
      ServiceReportSettingsId: 'DEFAULT',
      Sections: { TimeConfirmation: { IsVisible: true, OrderPosition: 1 } },
    },
  ],
  TimeConfirmation: Array.from({ length: 300 }, (_, index) => ({
    TimeConfirmationId: `time-${index}`,
    UserId: 'ada@example.com',
    ActivityType: ActivityTypes.WORK,
    StartDate: begin + index * HOUR,
    EndDate: begin + (index + 1) * HOUR,
    Duration: '60',
    Unit: 'MIN',
    ToolId: '',
    Text: 'Looked after the bearings, the oil and the filter, and noted the pressure.',
    ...onOrder,
  })),
});
await store.dispatch.orders.loadOpen();
store.dispatch.signature.setOrganization('north');

/**
 * Both benchmarks use this one state, so every run works on the same records.
 */
const state = store.getState();
const definition = describeReport(state, EReport.SERVICE_REPORT);

describe('a report with 300 times', () => {
  bench('the generator alone', async () => {
    // The generator writes into what it is given.
    await makePdf({ ...definition, content: structuredClone(definition.content) });
  });
  // Starts from the state, so it includes the description that the first benchmark gets
  // ready-made.
  bench('makeReport', async () => {
    await makeReport(state, EReport.SERVICE_REPORT);
  });
});
