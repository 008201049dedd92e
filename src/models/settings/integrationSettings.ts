import { createPoolModel } from '../poolModel';

/** For each pool, when the back end processes its records. */
export const integrationSettings = createPoolModel('IntegrationSettings', 'IntegrationSettings');
