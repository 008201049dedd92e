/*
 * Gives each colleague of the southern branch one cleaning order for the same morning, with number
 * and operating room taken from the colleague's place in the list, and lets `ordersOf` expand them
 * into records.
 */
import type { Records } from '../cloud';
import { type Job, ordersOf, planned } from './jobs';
import { AYLIN, CAMILLE, CARMEN, DAAN, RAFAEL } from './people';

/** The southern branch, where each colleague speaks another language. Each has a part of the same work. */
const operatingRooms = [AYLIN, CARMEN, CAMILLE, DAAN, RAFAEL];

/**
 * The first colleague gets 6900, the fourth 6903. Reordering the list therefore renumbers the
 * orders.
 */
export const cleaningJob = (colleague: string) => 6900 + operatingRooms.indexOf(colleague);

const jobs: Job[] = operatingRooms.map((user, index) => ({
  number: cleaningJob(user),
  title: `Clean the cooling coils of operating room ${index + 1}`,
  description: 'The nurses expect you at the gate. Wear the overshoes that hang there.',
  asset: 'CL-CHILLER',
  type: 'PM02',
  workType: 'INSPECTION',
  priority: 'LOW',
  tasks: ['Take off the cover', 'Clean the coils'],
  parts: [{ user, ...planned(3, '07:00', '09:00') }],
  more: { PlannedProducts: [{ ProductId: 'FILTER-F7', Amount: 2, StorageLocation: 'MAIN-SOUTH' }] },
}));

export const colleagues: Records = ordersOf(jobs);
