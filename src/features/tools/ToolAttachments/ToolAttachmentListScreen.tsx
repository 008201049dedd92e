import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { FLOAT_ROOM, FloatButton } from '~/components';
import { FramedList } from '~/components/FramedList';
import { Skeleton } from '~/components/Skeleton';
import { Spinner } from '~/components/Spinner';
import { latestOnly } from '~/core/async';
import { getFileKind, getFullBase64 } from '~/core/helpers/files';
import { report } from '~/core/report';
import type { RootState } from '~/core/store';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { type DocumentFile, ToolAttachmentRow } from './ToolAttachmentRow';
import { useAddedFiles } from './useAddedFiles';
import { type ToolDocument, useQueryAllAttachments } from './useQueryAllAttachments';

/** The documents of a tool. At work the user can add pictures and PDF files. */
export function ToolAttachmentListScreen() {
  const { toolData, isLocked = false } = useRouteParams('TOOL_ATTACHMENT_LIST');
  const { data, isFetching } = useQueryAllAttachments({ toolId: toolData.Tool?.ToolId });
  const { added, isAdding, add } = useAddedFiles(toolData);
  const isSyncing = useSelector(({ loading }: RootState) => loading.effects.app.syncApp);
  const open = useOpening();

  const ids = new Set(added.map(getId));
  const isBusy = isFetching || isSyncing || isAdding;
  return (
    <View style={styles.screen}>
      <FramedList
        data={[...added, ...data.filter(document => !ids.has(getId(document)))]}
        keyExtractor={getId}
        renderItem={({ item }) => <ToolAttachmentRow document={item} open={open} />}
        ListEmptyComponent={ToolAttachmentSkeleton}
        style={styles.list}
      />
      {isBusy ? <Spinner /> : !isLocked && <FloatButton icon="plus" onPress={add} />}
    </View>
  );
}

const getId = ({ DocumentId = '' }: ToolDocument) => DocumentId;

/** Shows the document that was pressed last, unless the user has left the list before its file was there. */
function useOpening() {
  const { navigate } = useNavigation();
  const [begin] = useState(latestOnly);
  useEffect(() => () => void begin(), [begin]);

  return async (file: Promise<DocumentFile | undefined>) => {
    const isLatest = begin();
    const found = await file;
    if (!isLatest()) return;
    if (!found?.base64Data) return report('error', 'screens:Documents.errors.notFound');
    const mimeType = found.mimeType ?? '';
    const kind = getFileKind('', mimeType, found.base64Data);
    if (kind === 'other') return report('error', 'screens:Documents.errors.notSupported');
    navigate(ERoute.DOCUMENT_VIEWER_TOOL_ATTACHMENT, {
      source: getFullBase64(found.base64Data, mimeType),
      extension: kind,
    });
  };
}

const ToolAttachmentSkeleton = () => <Skeleton type="rectangle" rows={2} height={56} fill />;

const styles = StyleSheet.create({
  screen: { flex: 1 },
  /** Ends above the plus button. */
  list: { marginBottom: FLOAT_ROOM },
});
