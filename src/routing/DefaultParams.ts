import { createContext } from 'react';
import type { ERoute } from '~/schema';

/** What the routes of a stack are given unless whoever opens them says otherwise. */
export const DefaultParams = createContext<{ [Name in ERoute]?: object }>({});
