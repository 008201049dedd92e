type Load = () => Promise<void>;
type Reset = () => void;

/**
 * Models that the core calls but that don't exist yet. Until then they are optional in `dispatch`, so that
 * `dispatch.teamBacklog?.reset()` does nothing. Once a model is registered in `src/app/models.ts`, its own types
 * are used. Then remove its line here, and the question marks where it is called.
 */
export interface ComingModels {
  teamBacklog: {
    getBacklog(page: number | ''): Promise<void>;
    /** Loads the pages again that are held. Does nothing before the first page was loaded. */
    reload: Load;
    reset: Reset;
  };
}
