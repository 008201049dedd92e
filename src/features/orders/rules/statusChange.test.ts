/*
 * Checks in which order `runStatusChange` and `startWork` call their steps, and what
 * `planStatusChange` plans for a status. In both tables the steps are fakes that write to one log
 * per run, while the gates go through the real `passGates`, so going back and trying again are
 * covered too. A row gives its changes to a base plan and the step that refuses or fails, and the
 * whole log has to match. The last test plans with a small store state and the shared `gates`
 * registry instead.
 */
import { expect, it, test } from 'vitest';
import type { Change } from '~/core/api';
import type { RootState } from '~/core/store';
import { ERoute, type MobileStatuses } from '~/schema';
import { passGates } from './passGates';
import { type Gate, gates } from './places';
import { startWork } from './startOfWork';
import { planStatusChange, runStatusChange, type StatusChange } from './statusChange';

const gate = <Name extends ERoute>(name: Name) => ({ name });
const permits = [gate(ERoute.WORK_ORDER_PERMITS)];
const completion = [gate(ERoute.TIME_CONFIRMATION_LIST)];

/**
 * The base plan of the first table, over which each row spreads its changes. `current` has no
 * effect there, since `runStatusChange` doesn't read it.
 */
const finish: StatusChange = {
  current: 'IN_PROGRESS',
  isLeader: true,
  permits: [],
  completion,
  endsSplitOrder: false,
  reload: 'ORDER',
};

/**
 * `no` and `failing` are compared with the logged line, such as 'status FINISHED'. Some steps look
 * for a fixed word in `no` instead: 'wait', 'check', 'close' or 'start'.
 */
interface Answers {
  /** The step that answers false. */
  no?: string;
  /** The step whose first try fails. */
  failing?: string;
  /** Whether the user tries again when a failure leads back to a gate. */
  triesAgain?: boolean;
}

/** Steps that log their calls. */
function createSteps({ no = '', failing = '', triesAgain = false }: Answers) {
  const log: string[] = [];
  const note = async (line: string) => {
    log.push(line);
    // Fails only the first time: `indexOf` finds the earliest entry, which is the one just pushed
    // only if the line is new. A second 'status FINISHED' therefore succeeds, as the rows with
    // `triesAgain` need.
    if (line === failing && log.indexOf(line) === log.length - 1) throw new Error(`${line} failed`);
    return line !== no;
  };
  // A gate that is shown again answers `triesAgain` and ignores `no`.
  const visit = (gate: Gate, isReturn: boolean) =>
    isReturn ? note(`again ${gate.name}`).then(() => triesAgain) : note(gate.name);
  const steps = {
    takeOrder: () => note('take'),
    // False from the first call, so `runStatusChange` still logs 'take' before it stops, but
    // `startWork` logs nothing, as it asks before taking the order.
    isWanted: () => no !== 'wait',
    pass: (gates: Gate[], finish: (more: Change[]) => Promise<boolean>) =>
      passGates(gates, visit, () => finish([])),
    // This step answers synchronously, so it can't return `note`: a promise would be truthy even
    // for a refusal.
    check: (status: string) => {
      log.push(`check ${status}`);
      return no !== 'check';
    },
    confirm: () => note('confirm'),
    captureTime: async () => ((await note('capture')) ? () => note('resume') : undefined),
    writeProducts: () => note('parts'),
    closeForms: () => {
      log.push('close');
      return no !== 'close';
    },
    changeStatus: (status: string) => note(`status ${status}`),
    endTime: () => note('end time'),
    leave: (reload: string) => void log.push(`leave ${reload}`),
    findObstacle: async () => (no === 'start' ? ('taken' as const) : undefined),
    showObstacle: (obstacle: string) => void log.push(obstacle),
    startTime: (status: string) => note(`time ${status}`),
    open: () => void log.push('open'),
  };
  return { log, steps };
}

/**
 * Rows cut this log by position: `slice(0, 3)` ends with 'capture', `slice(0, 6)` with the gate. A
 * step added in the middle shifts the cuts behind it.
 */
const done = [
  'take',
  'check FINISHED',
  'capture',
  'parts',
  'close',
  'TIME_CONFIRMATION_LIST',
  'status FINISHED',
  'leave ORDER',
];
/**
 * With permits the log has no 'close', because the forms close together with them, and without
 * `reload` it has no 'leave'.
 */
const goOn: Partial<StatusChange> = { permits, completion: [], reload: undefined };

// If storing fails behind a completion gate, only the status is tried again. Behind a permit the
// whole of `endActivity` runs again, so 'check' and 'parts' are logged twice, but 'capture' isn't,
// because the function that resumes the timer is already there.
test.each<[string, MobileStatuses, Partial<StatusChange>, Answers, string[]]>([
  ['ends an order', 'FINISHED', {}, {}, done],
  ['stops if the user has left meanwhile', 'FINISHED', {}, { no: 'wait' }, done.slice(0, 1)],
  ['stops if mandatory work is missing', 'FINISHED', {}, { no: 'check' }, done.slice(0, 2)],
  [
    'warns before a split order ends',
    'FINISHED',
    { endsSplitOrder: true },
    {},
    [...done.slice(0, 2), 'confirm', ...done.slice(2)],
  ],
  [
    "stops if the user doesn't want to end a split order",
    'FINISHED',
    { endsSplitOrder: true },
    { no: 'confirm' },
    [...done.slice(0, 2), 'confirm'],
  ],
  [
    "doesn't stop the timer if the user cancels the booking",
    'FINISHED',
    {},
    { no: 'capture' },
    done.slice(0, 3),
  ],
  [
    'resumes the timer if the user wants to complete the staged parts',
    'FINISHED',
    {},
    { no: 'parts' },
    [...done.slice(0, 4), 'resume'],
  ],
  [
    "resumes the timer if the staged parts can't be stored",
    'FINISHED',
    {},
    { failing: 'parts' },
    [...done.slice(0, 4), 'resume'],
  ],
  [
    "resumes the timer if a form doesn't close",
    'FINISHED',
    {},
    { no: 'close' },
    [...done.slice(0, 5), 'resume'],
  ],
  [
    'resumes the timer if the user goes back',
    'FINISHED',
    {},
    { no: 'TIME_CONFIRMATION_LIST' },
    [...done.slice(0, 6), 'resume'],
  ],
  [
    "resumes the timer if the status can't be stored",
    'FINISHED',
    { completion: [] },
    { failing: 'status FINISHED' },
    [...done.slice(0, 5), 'status FINISHED', 'resume'],
  ],
  [
    "leads back to the last gate if the status can't be stored",
    'FINISHED',
    {},
    { failing: 'status FINISHED' },
    [...done.slice(0, 7), 'again TIME_CONFIRMATION_LIST', 'resume'],
  ],
  [
    'keeps the time stopped while the last gate tries again',
    'FINISHED',
    {},
    { failing: 'status FINISHED', triesAgain: true },
    [...done.slice(0, 7), 'again TIME_CONFIRMATION_LIST', ...done.slice(6)],
  ],
  [
    'only ends the time of a co-worker',
    'IN_PROGRESS',
    { isLeader: false, completion: [] },
    {},
    ['take', 'check IN_PROGRESS', 'capture', 'parts', 'close', 'end time', 'leave ORDER'],
  ],
  [
    'first shows the permits, and keeps an order open whose work goes on',
    'IN_PROGRESS',
    goOn,
    {},
    ['take', 'WORK_ORDER_PERMITS', 'check IN_PROGRESS', 'capture', 'parts', 'status IN_PROGRESS'],
  ],
  [
    'keeps a permit open until the status is stored, and books the time once',
    'IN_PROGRESS',
    goOn,
    { failing: 'status IN_PROGRESS', triesAgain: true },
    [
      ...['take', 'WORK_ORDER_PERMITS', 'check IN_PROGRESS', 'capture', 'parts', 'status IN_PROGRESS'],
      ...['again WORK_ORDER_PERMITS', 'check IN_PROGRESS', 'parts', 'status IN_PROGRESS'],
    ],
  ],
])('a status change %s', async (_, status, change, answers, expected) => {
  const { log, steps } = createSteps(answers);
  const run = runStatusChange(steps, status, () => ({ ...finish, ...change }));
  // A failed `finish` rejects only if there is no gate to lead back to. If the log shows a gate
  // again, the failure was caught there and the run ends normally.
  const isGateLeft = expected.some(line => line.startsWith('again'));
  if (answers.failing && !isGateLeft) await expect(run).rejects.toThrow(answers.failing);
  else await run;
  // Compared after a rejection too, which covers the 'resume' from the `finally` block.
  expect(log).toEqual(expected);
});

/**
 * As `current` is 'OPEN', a start with 'IN_PROGRESS' stores a status. The row where both are the
 * same only starts the time.
 */
const start: StatusChange = { ...finish, current: 'OPEN', permits };

test.each<[string, MobileStatuses, Partial<StatusChange>, Answers, string[]]>([
  ['opens the order', 'IN_PROGRESS', {}, {}, ['take', 'WORK_ORDER_PERMITS', 'status IN_PROGRESS', 'open']],
  [
    'continues the timer if the status stays the same',
    'IN_PROGRESS',
    { current: 'IN_PROGRESS', permits: [] },
    {},
    ['take', 'time IN_PROGRESS', 'open'],
  ],
  [
    'only starts the timer for a co-worker',
    'TRAVEL_TO',
    { isLeader: false, permits: [] },
    {},
    ['take', 'time IN_PROGRESS', 'open'],
  ],
  [
    'stops without the permits',
    'IN_PROGRESS',
    {},
    { no: 'WORK_ORDER_PERMITS' },
    ['take', 'WORK_ORDER_PERMITS'],
  ],
  ['tells the user about an obstacle', 'IN_PROGRESS', {}, { no: 'start' }, ['taken']],
  ['stops if the user leaves the order', 'IN_PROGRESS', {}, { no: 'wait' }, []],
  [
    "opens nothing if the status can't be stored",
    'IN_PROGRESS',
    { permits: [] },
    { failing: 'status IN_PROGRESS' },
    ['take', 'status IN_PROGRESS'],
  ],
])('a start %s', async (_, status, change, answers, expected) => {
  const { log, steps } = createSteps(answers);
  const run = startWork(steps, status, () => ({ ...start, ...change }));
  if (answers.failing) await expect(run).rejects.toThrow(answers.failing);
  else await run;
  expect(log).toEqual(expected);
});

it('finds the gates that an order needs for a status, in the right order', () => {
  const state = {
    app: { user: { Email: 'ada@example.com' } },
    orders: { byId: { pump: {} } },
    workOrderSchedulingAssignment: { byId: { 1: { OrderId: 'pump', IsSplit: true } }, selectedId: '1' },
    status: {},
    statusTypes: {},
  } as unknown as RootState;
  // Joins both lists of gates. No status has permits as well as completion gates, so the result
  // stays unambiguous.
  const plan = (status: MobileStatuses, force?: boolean) => {
    const { permits, completion, endsSplitOrder, reload } = planStatusChange(state, status, force);
    return { gates: [...permits, ...completion].map(({ name }) => name), endsSplitOrder, reload };
  };
  // `toEqual` treats a missing `reload` like an undefined one, so this also describes an order
  // that stays open.
  const nothing = { gates: [], endsSplitOrder: false };
  // Has to run before `gates.register`, as it expects a plan without gates. Without a report the
  // reload is just 'ORDER'.
  expect(plan('FINISHED')).toEqual({ ...nothing, endsSplitOrder: true, reload: 'ORDER' });

  // Registered in reverse, so the expected order can't come from the registration.
  // `completionForms` answers undefined and must leave no gap.
  gates.register({
    report: () => ({ name: ERoute.SIGNATURE, params: { reportType: 'DAILY' } }),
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
  // `force` drops both permits and makes even this status leave the order.
  expect(plan('IN_PROGRESS', true)).toEqual({ ...nothing, reload: 'ORDER' });
  // 'PAUSED' has an empty list of gates, which still counts as leaving. 'TRAVEL_BACK' has no list,
  // so the order stays open.
  expect(plan('PAUSED')).toEqual({ ...nothing, reload: 'ORDER' });
  expect(plan('TRAVEL_BACK')).toEqual(nothing);
});
