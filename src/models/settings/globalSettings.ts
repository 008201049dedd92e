import type { RootState } from '~/core/store';
import { AssessmentType } from '~/schema';
import { createPoolModel } from '../poolModel';

/** The settings of the whole installation. There is only one record. */
export const globalSettings = createPoolModel('GlobalSettings', 'GlobalSettings');

/** Whether the tasks of an order are assigned one by one, in packages or all together. */
export const selectAssessmentType = ({ globalSettings }: RootState) =>
  (Object.values(globalSettings)[0]?.AssessmentType || AssessmentType.TASK_LEVEL) as AssessmentType;
