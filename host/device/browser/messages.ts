import type { HostCall, HostEvents, LaunchProperties } from '~/platform';
import type { Launch } from '..';

/** Messages from the page to the worker in which the host runs. */
export type ToHost =
  | { launch: Launch }
  /** This bundle has taken the place of the start-up one on the page. */
  | { next: string }
  | { connected: boolean }
  | { id: number; call: HostCall };

/** Messages from the host to the page. */
export type ToPage =
  /** The worker holds the lock of this name as long as it lives. If it dies, it can't tell. */
  | { lock: string }
  /** The reason why the host hasn't started yet. */
  | { notice: string }
  /** The host can't start for this reason, and the page has to try again. */
  | { defect: string }
  /** The host runs. */
  | { launch: LaunchProperties }
  | { id: number; answer: unknown }
  | { id: number; failure: unknown }
  | { event: keyof HostEvents; data: never }
  /** Asks the page to start this bundle. */
  | { start: string | null }
  /** Asks the page to look for new files of the app, and to answer through this port whether they are here. */
  | { files: MessagePort; isUsed: boolean };
