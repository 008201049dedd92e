import type { ReactElement } from 'react';
import { RootScreenBoundary, ScreenBoundary } from '~/components/PartBoundary';
import { toSafeText } from '~/core/secrets';
import { store } from '~/core/store';

interface ScreenLayout {
  route: { name: string; params?: object };
  children: ReactElement;
}

/** The layout of the screens in all navigators: a screen that can't be drawn leaves everything around it. */
export const drawScreen = ({ route, children }: ScreenLayout) => (
  <ScreenBoundary getName={() => nameScreen(route)}>{children}</ScreenBoundary>
);

/** The same for the screens that cover the whole app. */
export const drawRootScreen = ({ route, children }: ScreenLayout) => (
  <RootScreenBoundary getName={() => nameScreen(route)}>{children}</RootScreenBoundary>
);

/** The name of a screen with the ids of the records that it shows. */
function nameScreen({ name, params = {} }: ScreenLayout['route']) {
  const { orders, ticket } = store.getState();
  const given = Object.entries(params).filter(
    ([key, value]) => /id$/i.test(key) && typeof value === 'string',
  );
  const ids = {
    order: orders.selectedId || undefined,
    ticket: ticket.selectedId || undefined,
    ...Object.fromEntries(given),
  };
  return `the screen ${name} ${toSafeText(ids)}`;
}
