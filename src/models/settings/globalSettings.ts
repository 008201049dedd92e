import type { RootState } from '~/core/store';
import { AssessmentType } from '~/schema';
import { createPoolModel } from '../poolModel';

/** What holds for the whole installation: one record. */
export const globalSettings = createPoolModel('GlobalSettings', 'GlobalSettings');

/** How the tasks of an order are shared out: one by one, in packages or all together. */
export const selectAssessmentType = ({ globalSettings }: RootState) =>
  (Object.values(globalSettings)[0]?.AssessmentType || AssessmentType.TASK_LEVEL) as AssessmentType;
