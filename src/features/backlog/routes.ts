import { TeamBacklogAssignmentsScreen } from './Assignments/TeamBacklogAssignmentsScreen';
import { TeamBacklogDetailsScreen } from './Details/TeamBacklogDetailsScreen';
import { TeamBacklogAssignmentEditor } from './Editor/TeamBacklogAssignmentEditor';
import { TeamBacklogScreen } from './List/TeamBacklogScreen';

declare module '~/routing/RouteParams' {
  interface RouteParams {
    TEAM_BACKLOG_DETAILS: { orderId: string };
    /** Without an assignment's id it makes a new one. */
    TEAM_BACKLOG_ASSIGNMENT: { orderId: string; wosaId?: string };
    TEAM_BACKLOG_ASSIGNMENTS: { orderId: string };
  }
}

/** The screens of this feature, by their routes. */
export const backlogScreens = {
  TEAM_BACKLOG_SCREEN: TeamBacklogScreen,
  TEAM_BACKLOG_DETAILS: TeamBacklogDetailsScreen,
  TEAM_BACKLOG_ASSIGNMENTS: TeamBacklogAssignmentsScreen,
  TEAM_BACKLOG_ASSIGNMENT: TeamBacklogAssignmentEditor,
};
