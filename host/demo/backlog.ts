import { type Job, ordersOf, planned } from './jobs';
import { NILS } from './people';

/** Two orders that the team lead has begun to plan. */
const begun: Job[] = [
  {
    number: 7001,
    title: 'Balance the heating of the school',
    description: 'During the holidays, floor by floor. The caretaker has the drawings.',
    asset: 'SC-ROOF',
    type: 'PM02',
    priority: 'HIGH',
    tasks: ['Ground floor', 'First floor', 'Second floor'],
    parts: [{ user: NILS, ...planned(4, '08:00', '09:00'), tasks: [0], status: 'DISPATCHED' }],
  },
  {
    number: 7002,
    title: 'Renew the pipes of the pump hall',
    description: 'The old pipes go first. The new ones arrive at the end of the week.',
    asset: 'WW-HALL',
    type: 'PM02',
    tasks: ['Remove the old pipes', { Title: 'Fit the new pipes', Duration: '4', DurationUnit: 'H' }],
    parts: [{ user: NILS, ...planned(0, '08:00', '09:00'), tasks: [0], status: 'IN_PROGRESS' }],
  },
];

/** The yearly work at the modules of a filter. Nothing of it is planned yet. */
const yearly: Job[] = Array.from({ length: 117 }, (_, index) => {
  const module = String((index % 60) + 1).padStart(2, '0');
  const isSecond = index >= 60;
  return {
    number: 7003 + index,
    title: `${isSecond ? 'Test' : 'Clean'} filter module ${module}`,
    description: '',
    asset: `WW-MODULE-${module}`,
    type: 'PM02',
    workType: isSecond ? 'INSPECTION' : 'MAINTENANCE',
    priority: 'LOW',
    tasks: isSecond
      ? ['Test the pressure']
      : ['Flush the module', 'Replace the seals', { Title: 'Write the protocol', Duration: '15' }],
    parts: [],
  };
});

/** Orders that wait for a team lead to give them to technicians. */
export const backlog = ordersOf([...begun, ...yearly]);
