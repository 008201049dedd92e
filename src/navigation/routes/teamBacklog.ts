import type { Routes } from './route';

/** The team's orders that nobody has taken on yet. */
export const teamBacklogRoutes: Routes = {
  TEAM_BACKLOG_SCREEN: {},
  TEAM_BACKLOG_DETAILS: { params: { move: 'TEAM_BACKLOG_SCREEN' } },
  TEAM_BACKLOG_ASSIGNMENTS: {
    modalTitle: 'TeamBacklogAssignmentList.navHeader',
    onTablet: { params: { isModal: true } },
  },
  ORDER_DESCRIPTION: { params: { move: 'TEAM_BACKLOG_DETAILS' } },
  TEAM_BACKLOG_ASSIGNMENT: {
    modalTitle: 'TeamBacklogAssignments.createAssignment',
    onTablet: { params: { isModal: true } },
  },
};
