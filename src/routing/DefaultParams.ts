import { createContext } from 'react';
import type { ERoute } from '~/schema';

/** The default parameters of the routes in the present stack. */
export const DefaultParams = createContext<{ [Name in ERoute]?: object }>({});
