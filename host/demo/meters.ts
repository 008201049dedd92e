/*
 * Builds the demo data for two order types, one that installs a meter and one that removes it.
 * Each type code runs through three places: the job, the order type and the settings whose
 * RelevantOrderTypes holds it. The jobs go through ordersOf, whose records are spread first into
 * the exported object, and the lists for types and settings come after. A code that differs in one
 * of the three places would leave its order without a matching type or settings.
 */
import {
  EMobileWorkOrderUtilitiesManagementFields,
  EMobileWorkOrderUtilitiesManagementProcessTypes,
  type RecordOf,
} from '~/schema';
import type { Records } from '../cloud';
import { type Job, ordersOf, planned } from './jobs';
import { LENA } from './people';
import { meterSettings } from './settings';
import { orderType } from './types';

/**
 * Each order type gets one process: INSTALLATION goes with ME02, REMOVAL with ME03.
 */
const { INSTALLATION, REMOVAL } = EMobileWorkOrderUtilitiesManagementProcessTypes;
const NEW_METER = 'ME02';
const OLD_METER = 'ME03';

const jobs: Job[] = [
  {
    number: 6500,
    title: 'Put a meter into the new bath',
    description: 'The pipe is ready. The plumber has left a gap of 190 mm.',
    asset: 'HO-PLANT',
    type: NEW_METER,
    workType: 'METER',
    priority: 'LOW',
    tasks: ['Install the meter'],
    parts: [{ user: LENA, ...planned(4, '08:00', '09:00') }],
  },
  {
    number: 6501,
    title: 'Take the meter out of the closed garden',
    description: 'The display is often dark. Then the office estimates the consumption.',
    asset: 'HO-METER-2',
    type: OLD_METER,
    workType: 'METER',
    priority: 'LOW',
    tasks: ['Remove the meter'],
    parts: [{ user: LENA, ...planned(4, '09:00', '10:00') }],
  },
];

/**
 * The fields after the spread win over meterSettings. UtilitiesManagement is replaced as a whole,
 * not merged, so whatever meterSettings holds under that key has to be repeated here if it is to
 * stay. The picture field is listed for both types, and only its visibility differs: for ME03 the
 * id becomes METERS-ME03 and needsPicture is true, for ME02 it is false.
 */
const settings = (
  type: string,
  Title: string,
  UtilitiesManagementProcessType: string,
  needsPicture: boolean,
): RecordOf<'WorkOrderSettings'> => ({
  ...meterSettings,
  WorkOrderSettingsId: `METERS-${type}`,
  Title,
  RelevantOrderTypes: [type],
  UtilitiesManagement: {
    IsVisible: true,
    UtilitiesManagementProcessType,
    Fields: [{ Key: EMobileWorkOrderUtilitiesManagementFields.IMAGE_CAPTURE, IsVisible: needsPicture }],
  },
});

/** An order for a new meter, and one for an old meter that nobody replaces. */
export const meters: Records = {
  ...ordersOf(jobs),
  OrderType: [
    orderType(NEW_METER, 'New meter', 'Neuer Zähler', ['METER']),
    orderType(OLD_METER, 'Meter removal', 'Zählerausbau', ['METER']),
  ],
  WorkOrderSettings: [
    settings(NEW_METER, 'New meters', INSTALLATION, false),
    settings(OLD_METER, 'Meter removals', REMOVAL, true),
  ],
};
