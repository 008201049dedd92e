/** Parameters with which the top route changes the layout. */
export interface SplitParams {
  /** Routes that a tablet can show in the left half, beside this one or behind this dialog. */
  move?: string | string[];
  /** Shows the route as a dialog on top of the other screens. */
  isModal?: boolean;
  /** Shows only this route, in the whole width. */
  fullscreen?: boolean;
  /** Shows only the master, in the whole width. */
  hideRightScreen?: boolean;
}

interface Route {
  key: string;
  name: string;
  params?: object;
}

export type Place = 'full' | 'left' | 'right' | 'modal';
type Places = { [Key in string]?: Place };

/** The key of the panel that fills the right half while only the master is open. */
export const FALLBACK = 'fallback';

export const isModal = ({ params }: Pick<Route, 'params'>) =>
  Boolean((params as SplitParams | undefined)?.isModal);

/** The places of the visible screens, by the keys of their routes. */
export function placePanes(
  routes: Route[],
  { master, isTablet, hasFallback }: { master?: Route; isTablet: boolean; hasFallback: boolean },
): Places {
  const top = routes.at(-1);
  // Behind a modal the screen that has opened it stays visible. A screen that a modal opens hides the modal.
  const current = routes.findLast(route => !isModal(route));
  const modals = routes.slice(current ? routes.indexOf(current) + 1 : 0);
  const places: Places = Object.fromEntries(modals.map(({ key }) => [key, 'modal']));
  if (!current) return places;

  const { move = [], fullscreen, hideRightScreen }: SplitParams = top?.params ?? {};
  if (!isTablet || fullscreen) return { ...places, [current.key]: 'full' };

  const others = routes.filter(
    route => route !== top && route !== current && route !== master && !isModal(route),
  );
  const left = others.findLast(({ name }) => [move].flat().includes(name)) ?? master;
  const detail = current === master ? hasFallback && FALLBACK : current.key;
  const right = !hideRightScreen && detail;
  if (!left || !right) return { ...places, [left?.key ?? current.key]: 'full' };
  return { ...places, [left.key]: 'left', [right]: 'right' };
}
