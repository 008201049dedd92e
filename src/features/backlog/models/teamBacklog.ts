import { createCachedSelector } from '~/core/cachedSelector';
import { ToldError } from '~/core/helpers/errors';
import { Integration, isRefusal } from '~/core/integration';
import { logFailure } from '~/core/log';
import { report } from '~/core/report';
import { createModel, type RootState, store } from '~/core/store';
import { getGlobalT, getLanguage } from '~/i18n';
import { getChosen } from '~/models/orders/list/filters';
import { selectAssessmentType } from '~/models/settings/globalSettings';
import { duringSession, perSession } from '~/platform';
import { AssessmentType, IntegrationName, MobileStatuses } from '~/schema';
import {
  type BacklogAssignment,
  type BacklogDetails,
  type BacklogItem,
  type BacklogPage,
  toBacklogDetails,
  toBacklogPage,
} from '../answers';
import { joinPlans, type Known, type Plan, toPlan, toShown } from '../plan';

interface State {
  /** The pages that are read so far. */
  backlog: BacklogItem[][];
  /** By order id. */
  backlogDetails: Record<string, BacklogDetails>;
  /** The order that is open beside the list. */
  selectedId: string;
  /** Its entry, which stays when a search or a filter leaves it out of the list. */
  selected?: BacklogItem;
  /** The number of the last page, counted from 1. With 0 none was read yet. */
  page: number;
  pageCount: number;
  backlogItemCount: number;
  /** What couldn't be read: the whole list, or only its next page. */
  failed?: 'list' | 'page';
}

/** The fields by which the list can be sorted. */
export const TeamBacklogSort = {
  ORDER_ID: 'ExternalId',
  START_DATE: 'StartDate',
  PRIORITY_ID: 'PriorityId',
  EMPTY: '',
} as const;

interface AssignmentInput extends Plan {
  orderId: string;
  /** The assignment's id; "" for a new one. */
  key: string;
  /** The assignment with which the form was opened. */
  opened?: BacklogAssignment;
  /** Names the form, so that a second try from it is known as such. */
  formId: string;
}

const PAGE_SIZE = 50;

/** Milliseconds that the back end may take until its answers show an assignment. */
const SETTLING = 1200;

const initialState: State = {
  backlog: [],
  backlogDetails: {},
  selectedId: '',
  page: 0,
  pageCount: 1,
  backlogItemCount: 0,
};

/** The load that fills the list at present, and the newest one of each order's details. Others are stale. */
const loads = perSession(() => ({
  list: undefined as object | undefined,
  /** The user has come to the end of the list while it was read again. */
  isNextWanted: false,
  details: new Map<string, object>(),
}));

/** The versions of an assignment that a form has sent without getting an answer, by the form's id. */
const unanswered = perSession(() => new Map<string, Known[]>());

/**
 * The orders that wait for technicians. They are read from the cloud, which also stores the assignments, so all of this
 * needs a connection.
 */
export const teamBacklog = createModel({
  state: initialState,

  reducers: {
    setSelectedId: (state, selectedId: string) => ({
      ...state,
      selectedId,
      selected: findEntry(state.backlog, selectedId),
    }),
    setBackLogWithPagination: (
      state,
      pages: Pick<State, 'backlog' | 'page' | 'pageCount' | 'backlogItemCount'>,
    ) => ({
      ...state,
      ...pages,
      selected: findEntry(pages.backlog, state.selectedId) ?? state.selected,
      failed: undefined,
    }),
    setFailed: (state, failed: State['failed']) => ({ ...state, failed }),
    /** The list shows the numbers of the newest details, too. */
    setBacklogDetails: (state, backlogDetails: State['backlogDetails']) => {
      const update = (item: BacklogItem) => {
        const details = backlogDetails[item.WorkOrder.OrderId ?? ''];
        return details?.Tasks ? { ...item, ...countTasks(details) } : item;
      };
      return {
        ...state,
        backlog: state.backlog.map(page => page.map(update)),
        selected: state.selected && update(state.selected),
        backlogDetails: { ...state.backlogDetails, ...backlogDetails },
      };
    },
  },

  effects: dispatch => ({
    /**
     * With the index of a page this reads the list anew up to that page. The old pages stay until the new ones are there.
     * With "" it adds the next page.
     */
    async getBacklog(upTo: number | ''): Promise<void> {
      const { app, teamBacklog } = store.getState();
      if (!app.hasInternet) return;
      const isNext = upTo === '';
      const own = loads();
      if (isNext && own.list) own.isNextWanted = teamBacklog.page > 0;
      if (isNext && (own.list || teamBacklog.page >= teamBacklog.pageCount)) return;

      const load = {};
      own.list = load;
      own.isNextWanted = false;
      const kept = isNext ? teamBacklog.backlog : [];
      const pages: BacklogItem[][] = [];
      try {
        let answer: BacklogPage;
        do {
          answer = await readPage(kept.length + pages.length + 1);
          if (own.list !== load) return;
          pages.push((answer.data ?? []).filter(({ WorkOrder }) => WorkOrder));
        } while (!isNext && pages.length <= upTo && pages.length < answer.pageCount);
        dispatch.teamBacklog.setBackLogWithPagination({
          backlog: [...kept, ...pages],
          page: kept.length + pages.length,
          pageCount: answer.pageCount,
          backlogItemCount: answer.itemCount ?? 0,
        });
      } catch (failure) {
        if (own.list !== load) return;
        logFailure('Cannot read the backlog: ', failure);
        dispatch.teamBacklog.setFailed(isNext ? 'page' : 'list');
        return;
      } finally {
        if (own.list === load) own.list = undefined;
      }
      if (own.isNextWanted) await dispatch.teamBacklog.getBacklog('');
    },

    /** Reads again what the screens show. */
    async reload(): Promise<void> {
      const { backlog, selectedId } = store.getState().teamBacklog;
      if (!backlog.length) return;
      await Promise.all([
        dispatch.teamBacklog.getBacklog(backlog.length - 1),
        selectedId && dispatch.teamBacklog.getBacklogDetails(selectedId),
      ]);
    },

    /** Rejects if the cloud doesn't answer. Offline nothing happens. */
    async getBacklogDetails(orderId: string): Promise<BacklogDetails | undefined> {
      if (!store.getState().app.hasInternet) return;
      const { details } = loads();
      const load = {};
      details.set(orderId, load);
      const found = await Integration.call(IntegrationName.READ_TEAM_BACKLOG_DETAILED, { orderId });
      const answer = toBacklogDetails(found) ?? {};
      if (details.get(orderId) === load) dispatch.teamBacklog.setBacklogDetails({ [orderId]: answer });
      return answer;
    },

    /**
     * Gives tasks to a team, or changes about an assignment what the user has changed in the form. It rejects unless the cloud
     * has stored that.
     */
    async checkAndAddBacklogAssignment(input: AssignmentInput): Promise<void> {
      const { orderId, key, formId, opened, ...given } = input;
      const t = getGlobalT('screens:TeamBacklogAssignments');
      if (!store.getState().app.hasInternet) throw new ToldError(t('noInternetConnection'));
      const forms = unanswered();
      const sent = forms.get(formId) ?? [];

      const details = key || sent.length ? await readDetails(orderId) : undefined;
      // If an earlier try has reached the cloud after all, this one changes what that has made.
      const present = details?.Assignments?.find(key ? isAssignment(key) : isMadeBy(sent));
      let plan: Plan = given;
      if (present) {
        const isSingle = selectAssessmentType(store.getState()) === AssessmentType.TASK_LEVEL;
        const first = opened && toPlan(opened);
        const known = [...(first ? [{ held: first, shown: toShown(first) }] : []), ...sent];
        plan = joinPlans({ given, held: toPlan(present), known, isSingle });
      }
      const assignment = {
        ...plan,
        orderId,
        userId: plan.userId[0],
        key: present?.WorkOrderSchedulingAssignmentId ?? key,
        // Somebody may have begun the work while the form was open.
        status: getStatus(plan, present),
      };
      try {
        await Integration.change(IntegrationName.WRITE_TEAM_BACKLOG_ASSIGNMENT, assignment);
      } catch (failure) {
        // Somebody else has changed the order, so the screens have to show what it is like now.
        if (isRefusal(failure)) readAgain(orderId);
        else forms.set(formId, [...sent, { held: plan, shown: given }]);
        throw failure;
      }
      forms.delete(formId);
      refresh(orderId);
    },

    /** Tells the user whether the assignment is gone, and answers it. Offline nothing happens. */
    async deleteBacklogAssignment({ key, orderId }: { key: string; orderId: string }): Promise<boolean> {
      if (!store.getState().app.hasInternet) return false;
      try {
        await Integration.change(IntegrationName.DELETE_TEAM_BACKLOG_ASSIGNMENT, { key });
      } catch (failure) {
        logFailure('Cannot delete an assignment: ', failure);
        // The cloud may have deleted it and only the answer was lost, or somebody else has deleted it.
        const { Assignments } = (await readDetails(orderId).catch(() => undefined)) ?? {};
        if (!Assignments || Assignments.some(isAssignment(key))) {
          report('error', 'notifications:assignment.delete.error');
          return false;
        }
      }
      const details = store.getState().teamBacklog.backlogDetails[orderId];
      dispatch.teamBacklog.setBacklogDetails({
        [orderId]: {
          ...details,
          Assignments: details?.Assignments?.filter(assignment => !isAssignment(key)(assignment)),
        },
      });
      report('info', 'notifications:assignment.delete.success');
      refresh(orderId);
      return true;
    },
  }),
});

function countTasks({ Tasks = [], Assignments = [] }: BacklogDetails) {
  const assigned = Assignments.flatMap(({ TaskIds = [] }) => TaskIds);
  return {
    TasksCount: Tasks.length,
    AssignedTasksCount: Tasks.filter(({ TaskId = '' }) => assigned.includes(TaskId)).length,
  };
}

const findEntry = (pages: BacklogItem[][], orderId: string) =>
  pages.flat().find(({ WorkOrder }) => WorkOrder.OrderId === orderId);

const isAssignment =
  (key: string) =>
  ({ WorkOrderSchedulingAssignmentId }: { WorkOrderSchedulingAssignmentId?: string }) =>
    WorkOrderSchedulingAssignmentId === key;

/** Another team lead begins anew, and so does a team that loses a task. Otherwise the status stays. */
export function getStatus(
  { userId, taskIds }: Pick<Plan, 'userId' | 'taskIds'>,
  present?: BacklogAssignment,
): MobileStatuses {
  const isSame = present?.UserId === userId[0] && present?.TaskIds?.every(taskId => taskIds.includes(taskId));
  return (isSame && present?.MobileStatus) || MobileStatuses.DISPATCHED;
}

const readDetails = (orderId: string) => store.dispatch.teamBacklog.getBacklogDetails(orderId);

const isMadeBy =
  (sent: Known[]) =>
  ({ UserId, TaskIds }: BacklogAssignment) =>
    sent.some(
      ({ held }) => UserId === held.userId[0] && held.taskIds.every(taskId => TaskIds?.includes(taskId)),
    );

/** Tells whether a form has made an assignment itself, with an earlier try whose answer was lost. */
export const isFromForm = (formId: string) => isMadeBy(unanswered().get(formId) ?? []);

/** Reads an order again that the user has changed, in the background: the cloud has stored the change already. */
async function refresh(orderId: string) {
  await duringSession(new Promise(resolve => setTimeout(resolve, SETTLING)));
  await readAgain(orderId);
}

async function readAgain(orderId: string) {
  const { getBacklogDetails, reload } = store.dispatch.teamBacklog;
  await Promise.all([reload(), getBacklogDetails(orderId)]).catch(failure =>
    logFailure('Cannot read an order of the backlog again: ', failure),
  );
}

async function readPage(page: number): Promise<BacklogPage> {
  const { app, filters } = store.getState();
  const { MainOrganizationId, Organizations = [] } = app.user;
  const { search, sort, orderBy, filters: chosen } = filters.activeFilters.backlog;
  const toCondition = (key: string | string[], value: unknown) => ({
    key,
    value,
    operator: 6,
    comparator: 0,
  });
  const answer = await Integration.call(IntegrationName.READ_TEAM_BACKLOG_BASIC, {
    organizationIds: [MainOrganizationId, ...Organizations].filter(Boolean),
    language: getLanguage(),
    options: {
      page,
      pageLimit: PAGE_SIZE,
      sortOption: sort ? { sortField: sort, sortOrder: orderBy } : {},
      query: [
        ...(search.trim() ? [toCondition(['OrderId', 'Title', 'OrderTypeId'], search.trim())] : []),
        ...['PriorityId', 'OrderTypeId'].flatMap(key => {
          const values = getChosen(chosen, key);
          return values.length ? [toCondition(key, values)] : [];
        }),
      ],
    },
  });
  return toBacklogPage(answer) ?? { page, pageCount: page };
}

/** All orders that are read so far. One that has moved to the next page meanwhile is listed once. */
export const selectBacklogs = createCachedSelector(
  state => [state.teamBacklog.backlog],
  pages => [...new Map(pages.flat().map(item => [item.WorkOrder.OrderId, item])).values()],
);

/** The entry of an order that is listed, or open beside the list. */
export function selectCurrentBacklog({ teamBacklog }: RootState, orderId: string) {
  const { backlog, selectedId, selected } = teamBacklog;
  return findEntry(backlog, orderId) ?? (selectedId === orderId ? selected : undefined);
}

export const selectTeamBacklogDetails = ({ teamBacklog }: RootState, orderId: string) =>
  teamBacklog.backlogDetails[orderId];

/** The assignments of an order, each with its people and tasks. */
export const selectTeamBacklogAssignments = createCachedSelector(
  (state, orderId: string) => [selectTeamBacklogDetails(state, orderId)],
  ({ Assignments = [], Tasks = [], Users = {} } = {}) =>
    Assignments.map(assignment => ({
      assignment,
      tasks: Tasks.filter(({ TaskId = '' }) => assignment.TaskIds?.includes(TaskId)),
      people: [assignment.UserId, ...(assignment.AdditionalUserIds ?? [])].flatMap(email =>
        email ? (Users[email] ?? { Email: email }) : [],
      ),
    })),
);
