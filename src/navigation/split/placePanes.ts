/** How a route wants the screens laid out while it is on top. */
export interface SplitParams {
  /** Routes that a tablet shows beside it, on the left half. */
  move?: string | string[];
  /** Floats over the other screens, for as long as it is open. */
  isModal?: boolean;
  /** Fills the width alone. */
  fullscreen?: boolean;
  /** Leaves the width to the master. */
  hideRightScreen?: boolean;
}

interface Route {
  key: string;
  name: string;
  params?: object;
}

export type Place = 'full' | 'left' | 'right' | 'modal';
type Places = { [Key in string]?: Place };

/** Stands for the panel that fills the right half while only the master is open. */
export const FALLBACK = 'fallback';

const isModal = ({ params }: Route) => Boolean((params as SplitParams | undefined)?.isModal);

/** Where the screens of a stack show, by the keys of their routes. The others are hidden. */
export function placePanes(
  routes: Route[],
  { master, isTablet, hasFallback }: { master?: Route; isTablet: boolean; hasFallback: boolean },
): Places {
  const places: Places = Object.fromEntries(routes.filter(isModal).map(({ key }) => [key, 'modal']));
  const top = routes.at(-1);
  // Behind a modal the screen from which it was opened stays in sight.
  const current = routes.findLast(route => !isModal(route));
  if (!current) return places;

  const { move = [], fullscreen, hideRightScreen }: SplitParams = top?.params ?? {};
  if (!isTablet || fullscreen) return { ...places, [current.key]: 'full' };

  const isMoved = (route: Route) => route !== top && route !== master && [move].flat().includes(route.name);
  const left = (top === current && routes.findLast(isMoved)) || master;
  const detail = current === master ? hasFallback && FALLBACK : current.key;
  const right = !hideRightScreen && detail;
  if (!left || !right) return { ...places, [left?.key ?? current.key]: 'full' };
  return { ...places, [left.key]: 'left', [right]: 'right' };
}
