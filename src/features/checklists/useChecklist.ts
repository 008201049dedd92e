import { useRef } from 'react';
import { useSelector } from 'react-redux';
import type { RootState } from '~/core/store';
import { selectChecklist } from '~/models/checklists/checklist';
import { selectHasChecklists } from '~/models/checklists/checklistData';
import type { NormalizedChecklist } from '~/models/checklists/document';

/**
 * A checklist of the open order. Undefined until its questions and its answers are loaded. A reload that no longer finds
 * it doesn't close an open form.
 */
export function useChecklist(id: string): NormalizedChecklist | undefined {
  const found = useSelector((state: RootState) =>
    selectHasChecklists(state) ? selectChecklist(state, id) : undefined,
  );
  const shown = useRef(found);
  if (found || shown.current?.id !== id) shown.current = found;
  return shown.current;
}
