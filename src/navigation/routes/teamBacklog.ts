import type { Routes } from './route';

/** The team's orders that nobody has taken on yet. */
export const teamBacklogRoutes: Routes = {
  TEAM_BACKLOG_SCREEN: { title: 'TeamBacklog.navHeader' },
  TEAM_BACKLOG_DETAILS: { title: 'TeamBacklog.navHeader', params: { move: 'TEAM_BACKLOG_SCREEN' } },
  TEAM_BACKLOG_ASSIGNMENTS: {
    title: 'TeamBacklogAssignmentList.navHeader',
    modalTitle: 'TeamBacklogAssignmentList.navHeader',
    onTablet: { params: { isModal: true } },
  },
  ORDER_DESCRIPTION: { title: 'OrderDescription.navHeader', params: { move: 'TEAM_BACKLOG_DETAILS' } },
  TEAM_BACKLOG_ASSIGNMENT: {
    title: 'TeamBacklog.navHeader',
    modalTitle: 'TeamBacklogAssignments.createAssignment',
    onTablet: { params: { isModal: true } },
  },
};
