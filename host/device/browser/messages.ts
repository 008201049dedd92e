import type { HostCall, HostEvents, LaunchProperties } from '~/platform';
import type { Launch } from '..';

/** What the page tells the worker in which the host runs. */
export type ToHost = { launch: Launch } | { connected: boolean } | { id: number; call: HostCall };

/** What the host tells the page. */
export type ToPage =
  /** Why it doesn't run yet. */
  | { notice: string }
  | { launch: LaunchProperties }
  | { id: number; answer: unknown }
  | { id: number; failure: unknown }
  | { event: keyof HostEvents; data: never }
  /** The page is to start this bundle. */
  | { start: string | null };
