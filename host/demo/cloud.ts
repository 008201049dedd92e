import { createCloud } from '../cloud';
import { demo } from '.';

/** The cloud of the development server. Since its secret is fixed, users stay logged in when it restarts. */
export const cloud = createCloud({ ...demo, sessionSecret: 'as public as the password' });
