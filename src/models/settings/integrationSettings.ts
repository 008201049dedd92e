import { createPoolModel } from '../poolModel';

/** How the back end takes over the records of each pool. */
export const integrationSettings = createPoolModel('IntegrationSettings', 'IntegrationSettings');
