import { expect, it, test } from 'vitest';
import type { RootState } from '~/core/store';
import { ERoute, type MobileStatuses } from '~/schema';
import { gates } from './places';
import { startWork } from './startOfWork';
import { planStatusChange, runStatusChange, type StatusChange } from './statusChange';

const gate = <Name extends ERoute>(name: Name) => ({ name });
const permits = [gate(ERoute.WORK_ORDER_PERMITS)];
const completion = [gate(ERoute.TIME_CONFIRMATION_LIST)];

const finish: StatusChange = {
  status: 'FINISHED',
  current: 'IN_PROGRESS',
  isLeader: true,
  permits: [],
  completion,
  endsSplitOrder: false,
  reload: 'ORDER',
};

/** Steps that note what is asked of them. The named one says no, or fails. */
function createSteps({ no = '', failing = '' } = {}) {
  const log: string[] = [];
  const note = async (line: string) => {
    log.push(line);
    if (line === failing) throw new Error(`${line} failed`);
    return line !== no;
  };
  const steps = {
    check: (status: string) => {
      log.push(`check ${status}`);
      return no !== 'check';
    },
    confirm: () => note('confirm'),
    captureTime: async () => ((await note('capture')) ? () => note('resume') : undefined),
    writeStaged: () => note('staged'),
    pass: async (gates: { name: string }[]) => !gates.length || note(gates.map(({ name }) => name).join()),
    changeStatus: (status: string) => note(`status ${status}`),
    startTime: (status: string) => note(`time ${status}`),
    leave: (reload: string) => note(`leave ${reload}`),
    findObstacle: async () => (no === 'start' ? ('taken' as const) : undefined),
    showObstacle: (obstacle: string) => void log.push(obstacle),
    open: () => void log.push('open'),
  };
  return { log, steps };
}

const done = [
  'check FINISHED',
  'capture',
  'staged',
  'TIME_CONFIRMATION_LIST',
  'status FINISHED',
  'leave ORDER',
];

test.each<[string, Partial<StatusChange>, { no?: string; failing?: string }, string[]]>([
  ['ends an order', {}, {}, done],
  ['ends where mandatory work is missing', {}, { no: 'check' }, done.slice(0, 1)],
  [
    'warns before a split order ends',
    { endsSplitOrder: true },
    {},
    [done[0] ?? '', 'confirm', ...done.slice(1)],
  ],
  ['spares a split order', { endsSplitOrder: true }, { no: 'confirm' }, ['check FINISHED', 'confirm']],
  ['leaves the time running for who cancels its capture', {}, { no: 'capture' }, done.slice(0, 2)],
  [
    'goes on with the work of who turns back',
    {},
    { no: 'TIME_CONFIRMATION_LIST' },
    [...done.slice(0, 4), 'resume'],
  ],
  ['goes on when staged work is refused', {}, { failing: 'staged' }, [...done.slice(0, 3), 'resume']],
  ['goes on when the status is refused', {}, { failing: 'status FINISHED' }, [...done.slice(0, 5), 'resume']],
  [
    'lets a co-worker go without a status',
    { status: 'IN_PROGRESS', isLeader: false, completion: [] },
    {},
    ['check IN_PROGRESS', 'capture', 'staged', 'leave ORDER'],
  ],
  [
    'stays with an order that goes on, its permits first',
    { status: 'IN_PROGRESS', permits, completion: [], reload: undefined },
    {},
    [
      'WORK_ORDER_PERMITS',
      'check IN_PROGRESS',
      'capture',
      'staged',
      'status IN_PROGRESS',
      'time IN_PROGRESS',
    ],
  ],
])('a status change %s', async (_, change, answers, expected) => {
  const { log, steps } = createSteps(answers);
  const run = runStatusChange(steps, { ...finish, ...change });
  if (answers.failing) await expect(run).rejects.toThrow(answers.failing);
  else await run;
  expect(log).toEqual(expected);
});

const start: StatusChange = { ...finish, status: 'IN_PROGRESS', current: 'OPEN', permits };

test.each<[string, Partial<StatusChange>, { no?: string; failing?: string }, string[]]>([
  ['opens the order', {}, {}, ['WORK_ORDER_PERMITS', 'status IN_PROGRESS', 'time IN_PROGRESS', 'open']],
  ['continues where it was left', { current: 'IN_PROGRESS', permits: [] }, {}, ['time IN_PROGRESS', 'open']],
  [
    'gives a co-worker time only',
    { status: 'TRAVEL_TO', isLeader: false, permits: [] },
    {},
    ['time IN_PROGRESS', 'open'],
  ],
  ['ends without the permits', {}, { no: 'WORK_ORDER_PERMITS' }, ['WORK_ORDER_PERMITS']],
  ['says what is in the way', {}, { no: 'start' }, ['taken']],
  [
    'opens nothing when the status is refused',
    { permits: [] },
    { failing: 'status IN_PROGRESS' },
    ['status IN_PROGRESS'],
  ],
])('a start %s', async (_, change, answers, expected) => {
  const { log, steps } = createSteps(answers);
  const run = startWork(steps, { ...start, ...change });
  if (answers.failing) await expect(run).rejects.toThrow(answers.failing);
  else await run;
  expect(log).toEqual(expected);
});

it('plans the gates that an order needs for a status, in their order', () => {
  const state = {
    app: { user: { Email: 'ada@example.com' } },
    orders: { byId: { pump: {} } },
    workOrderSchedulingAssignment: { byId: { 1: { OrderId: 'pump', IsSplit: true } }, selectedId: '1' },
    status: {},
    statusTypes: {},
  } as unknown as RootState;
  const plan = (status: MobileStatuses, force?: boolean) => {
    const { permits, completion, endsSplitOrder, reload } = planStatusChange(state, status, force);
    return { gates: [...permits, ...completion].map(({ name }) => name), endsSplitOrder, reload };
  };
  const nothing = { gates: [], endsSplitOrder: false };
  expect(plan('FINISHED')).toEqual({ ...nothing, endsSplitOrder: true, reload: 'ORDER' });

  gates.register({
    report: () => gate(ERoute.SIGNATURE),
    completionForms: () => undefined,
    completionChecklists: () => gate(ERoute.WORK_ORDER_COMPLETE_CHECKLIST),
    times: () => gate(ERoute.TIME_CONFIRMATION_LIST),
    permitForms: () => gate(ERoute.SMARTFROM),
    permitChecklists: () => gate(ERoute.WORK_ORDER_PERMITS),
  });
  expect(plan('FINISHED')).toEqual({
    gates: ['TIME_CONFIRMATION_LIST', 'WORK_ORDER_COMPLETE_CHECKLIST', 'SIGNATURE'],
    endsSplitOrder: true,
    reload: 'FULL',
  });
  expect(plan('PARTLY_FINISHED').gates).toEqual(['TIME_CONFIRMATION_LIST', 'SIGNATURE']);
  expect(plan('IN_PROGRESS')).toEqual({ ...nothing, gates: ['WORK_ORDER_PERMITS', 'SMARTFROM'] });
  expect(plan('IN_PROGRESS', true)).toEqual({ ...nothing, reload: 'ORDER' });
  expect(plan('PAUSED')).toEqual({ ...nothing, reload: 'ORDER' });
  expect(plan('TRAVEL_BACK')).toEqual(nothing);
});
