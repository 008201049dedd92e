/*
 * Measures how long the agenda takes to build a month from many orders, beside a bare loop that
 * only groups ids by day.
 */
import { bench, describe } from 'vitest';
import { getAgenda } from './agenda';

const start = new Date(2026, 5, 1, 8).getTime();
const assignments = Array.from({ length: 2000 }, (_, index) => {
  // The starts go round 60 days, so 33 or 34 orders begin on each and about half lie in June.
  const StartDate = start + (index % 60) * 86_400_000;
  return { WorkOrderSchedulingAssignmentId: String(index), StartDate, EndDate: StartDate + 7_200_000 };
});

describe('a month with 2,000 orders', () => {
  bench('plain loop', () => {
    const days: Record<string, string[]> = {};
    for (const { StartDate, EndDate, WorkOrderSchedulingAssignmentId } of assignments) {
      for (let day = new Date(StartDate).setHours(0, 0, 0, 0); day <= EndDate; day += 86_400_000) {
        const key = new Date(day).toDateString();
        days[key] ??= [];
        days[key].push(WorkOrderSchedulingAssignmentId);
      }
    }
  });
  bench('the calendar', () => {
    getAgenda(start, { shifts: [], assignments, events: [] });
  });
});
