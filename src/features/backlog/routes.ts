import { showFailure } from '~/core/showFailure';
import { store } from '~/core/store';
import { registerListFilters } from '../filters/rules/listFilters';

registerListFilters({
  backlog: {
    // This list is filtered by the cloud, so it is requested again.
    onApply() {
      const { teamBacklog } = store.dispatch;
      teamBacklog?.reset();
      teamBacklog?.getBacklog('').catch(showFailure);
    },
  },
});
