import { showFailure } from '~/core/showFailure';
import { store } from '~/core/store';
import { registerListFilters } from '../filters/rules/listFilters';

registerListFilters({
  backlog: {
    // The cloud filters this list, so it is asked again.
    onApply() {
      const { teamBacklog } = store.dispatch;
      teamBacklog?.reset();
      teamBacklog?.getBacklog('').catch(showFailure);
    },
  },
});
