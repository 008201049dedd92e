import { createCloud } from '../cloud';
import { demo } from '.';

/** The cloud of the development server. Its sessions hold over a restart: nobody has to log in again. */
export const cloud = createCloud({ ...demo, sessionSecret: 'as public as the password' });
