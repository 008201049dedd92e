import { useState } from 'react';
import { Alert } from '~/components/overlays/Alert';
import { logFailure } from '~/core/log';
import { chooseFiles } from '~/device/chooseFiles';
import { duringSession } from '~/platform';
import type { ToolEntry } from '../models/tools';
import { addAttachment } from './toolFiles';
import type { ToolDocument } from './useQueryAllAttachments';

/** Lets the user add files to a tool, and keeps those of this visit, the last ones first. */
export function useAddedFiles(toolData: Partial<ToolEntry>) {
  const [added, setAdded] = useState<ToolDocument[]>([]);
  const [isAdding, setAdding] = useState(false);

  async function add() {
    const files = await duringSession(chooseFiles(['image/*', 'application/pdf']));
    setAdding(true);
    try {
      const stored = await addAttachment(files, toolData);
      setAdded(added => [...stored, ...added]);
    } catch (failure) {
      logFailure('handleAddPress Error while adding attachment', failure);
      showError(failure instanceof Error ? failure.message : '');
    }
    setAdding(false);
  }
  return { added, isAdding, add };
}

const showError = (message: string) =>
  Alert.show({
    icon: 'error',
    title: 'commons:error',
    ...(message ? { rowSubtitle: message } : { subtitle: 'commons:permissionNotGranted' }),
    showCancel: false,
    onAccept: () => undefined,
  });
